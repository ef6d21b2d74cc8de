import Button from '@mui/material/Button';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import { useRef, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import { getTodoTagSuggestions } from '../../api/todos';
import { messagesZhCN } from '../../i18n/messagesZhCN';
import { useOnLeaving } from '../../store/saving/useOnLeaving';
import { notifyError } from '../../ui/notify/notify';
import { thinScrollbarSx } from '../../ui/styles/scrollbars';
import { TodoFormFields, type TodoFormHandle } from '../form/TodoFormFields';
import type { TodoFormValues } from '../form/todoFormValues';
import {
  type FieldErrors,
  todoValidationSchema,
  validationErrorsToFields,
  withoutErrorsOf,
} from '../form/todoValidation';
import type { FormChangeListener } from '../form/useFormChanges';

interface CreateTodoDialogProps {
  /** The dialog is open while there is one. */
  readonly todo: TodoFormValues | null;
  readonly onChange: (values: TodoFormValues) => void;
  /** Creates the todo and takes the dialog away. `readOn` tells what the user has typed on meanwhile. */
  readonly onSubmit: (values: TodoFormValues, readOn: () => Promise<TodoFormValues | null>) => Promise<void>;
  /** For "取消", which drops what was typed. */
  readonly onCancel: () => void;
  /** For Escape and a click beside the dialog: what was typed is in the last `onChange`, and waits for the next time. */
  readonly onLeave: () => void;
}

const TEXTS = messagesZhCN.todo.dialog;

export function CreateTodoDialog({ todo, ...host }: CreateTodoDialogProps) {
  return todo && <OpenDialog todo={todo} {...host} />;
}

interface OpenDialogProps extends CreateTodoDialogProps {
  readonly todo: TodoFormValues;
}

function OpenDialog(props: OpenDialogProps) {
  const { form, errors, isSubmitting, change, submit, leave } = useCreation(props);
  useOnLeaving(() => form.current?.getValue()); // It tells of the last keys.
  return (
    <Dialog open fullWidth maxWidth="sm" onClose={isSubmitting ? undefined : leave}>
      <DialogTitle>{TEXTS.createTitle}</DialogTitle>
      <DialogContent sx={{ ...thinScrollbarSx, scrollbarGutter: 'auto' }}>
        <TodoFormFields
          ref={form}
          value={props.todo}
          errors={errors}
          getTagSuggestions={getTodoTagSuggestions}
          onChange={change}
          onSubmit={submit}
        />
      </DialogContent>
      <DialogActions>
        <Button disabled={isSubmitting} onClick={props.onCancel} sx={{ color: 'text.secondary' }}>
          {TEXTS.cancel}
        </Button>
        <Button variant="contained" disableElevation disabled={isSubmitting} onClick={submit}>
          {TEXTS.create}
        </Button>
      </DialogActions>
    </Dialog>
  );
}

function useCreation({ todo, onChange, onSubmit, onLeave }: OpenDialogProps) {
  const form = useRef<TodoFormHandle>(null);
  const [errors, setErrors] = useState<FieldErrors>({});
  const [isSubmitting, setIsSubmitting] = useState(false);
  // The second of two quick clicks can come before the button is drawn disabled.
  const isUnderWay = useRef(false);

  const change: FormChangeListener = (values, { fields }) => {
    onChange(values);
    setErrors((shown) => withoutErrorsOf(fields, shown));
  };
  const readForm = async () => (await form.current?.getValue()) ?? null;
  const submit = async () => {
    if (isUnderWay.current) return;
    isUnderWay.current = true;
    setIsSubmitting(true);
    try {
      const values = (await readForm()) ?? todo;
      const failures = todoValidationSchema.validate(values);
      setErrors(validationErrorsToFields(failures));
      if (failures.length === 0) await onSubmit(values, readForm);
    } catch (error) {
      notifyError(errorMessage(error) || '创建待办失败');
    } finally {
      isUnderWay.current = false;
      setIsSubmitting(false);
    }
  };
  const leave = async () => {
    // It tells of the last keys. A picture that could not be stored is no reason to stay.
    await form.current?.getValue().catch(() => undefined);
    onLeave();
  };
  return { form, errors, isSubmitting, change, submit, leave };
}
