import { useCallback, useLayoutEffect, useRef } from 'react';
import { todayDateString } from '../../utils/todos/todoDates';
import { completeChange } from './completeChange';
import { fieldsOf, type TodoField, type TodoFormValues } from './todoFormValues';

export type FormChangeListener = (
  values: TodoFormValues,
  details: { readonly fields: readonly TodoField[] },
) => void;

/** Applies each change to the latest values, also to those that the owner of the form has not handed back yet. */
export function useFormChanges(values: TodoFormValues, onChange: FormChangeListener) {
  const latest = useRef({ values, onChange });
  useLayoutEffect(() => {
    latest.current = { values, onChange };
  });

  const getValues = useCallback(() => latest.current.values, []);
  const change = useCallback((wanted: Partial<TodoFormValues>) => {
    const form = latest.current;
    const changed = completeChange(wanted, form.values, todayDateString());
    form.values = { ...form.values, ...changed };
    form.onChange(form.values, { fields: fieldsOf(changed) });
  }, []);
  return { getValues, change };
}
