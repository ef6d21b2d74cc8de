import Dialog from '@mui/material/Dialog';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import { getTodoTagSuggestions } from '../../api/todos';
import { messagesZhCN } from '../../i18n/messagesZhCN';
import { useOnLeaving } from '../../store/saving/useOnLeaving';
import { DialogButtons } from '../../ui/DialogButtons';
import { notifyError } from '../../ui/notify/notify';
import { thinScrollbarSx } from '../../ui/styles/scrollbars';
import { TodoFormFields, type TodoFormHandle } from '../form/TodoFormFields';
import type { TodoDraft, TodoFormValues } from '../form/todoFormValues';
import {
  type FieldErrors,
  todoValidationSchema,
  validationErrorsToFields,
  withoutErrorsOf,
} from '../form/todoValidation';
import type { FormChangeListener } from '../form/useFormChanges';
import { LeftTodo } from './LeftTodo';

interface CreateTodoDialogProps {
  /** The dialog is open while there is one. */
  readonly draft: TodoDraft | null;
  /** One that was left, for the user to go on with. */
  readonly leftDraft?: TodoDraft;
  readonly onChange: (id: TodoDraft['id'], values: TodoFormValues) => void;
  /**
   * Creates the todo and takes it out of the dialog. `read` tells what the user has typed on meanwhile, and answers nothing while
   * something is wrong.
   */
  readonly onSubmit: (id: TodoDraft['id'], read: () => Promise<TodoFormValues | undefined>) => Promise<void>;
  /** The user wants nothing of what was typed. */
  readonly onDrop: (id: TodoDraft['id']) => void;
  /** For Escape and a click beside the dialog: what was typed is in the last `onChange`, and waits for the next time. */
  readonly onLeave: () => void;
  readonly onContinue: (id: TodoDraft['id']) => void;
}

const TEXTS = messagesZhCN.todo.dialog;

export function CreateTodoDialog({ draft, ...host }: CreateTodoDialogProps) {
  return draft && <OpenDialog draft={draft} {...host} />;
}

interface OpenDialogProps extends CreateTodoDialogProps {
  readonly draft: TodoDraft;
}

/** It stays while one todo takes the place of another, and keeps the keyboard. */
function OpenDialog(props: OpenDialogProps) {
  const creation = useRef<CreationHandle>(null);
  return (
    <Dialog open fullWidth maxWidth="sm" onClose={() => creation.current?.leave()}>
      <DialogTitle>{TEXTS.createTitle}</DialogTitle>
      <Creation key={props.draft.id} ref={creation} {...props} />
    </Dialog>
  );
}

const contentSx = { ...thinScrollbarSx, scrollbarGutter: 'auto' } as const;
/** What the offer takes from a low window. */
const belowLeftTodoSx = { '--todo-form-top': '48px' };

interface CreationHandle {
  readonly leave: () => Promise<void>;
}

function Creation({ ref, ...props }: OpenDialogProps & { readonly ref: Ref<CreationHandle> }) {
  const { draft, leftDraft, onDrop } = props;
  const { form, errors, isSubmitting, change, submit, leave, goOn } = useCreation(props);
  useImperativeHandle(ref, () => ({ leave }));
  useOnLeaving(() => form.current?.getValue()); // It tells of the last keys.
  return (
    <>
      <DialogContent sx={[contentSx, leftDraft !== undefined && belowLeftTodoSx]}>
        {leftDraft && <LeftTodo draft={leftDraft} onContinue={goOn} onDrop={onDrop} />}
        <TodoFormFields
          ref={form}
          value={draft.values}
          errors={errors}
          getTagSuggestions={getTodoTagSuggestions}
          onChange={change}
          onSubmit={submit}
        />
      </DialogContent>
      <DialogButtons onCancel={() => onDrop(draft.id)} isBusy={isSubmitting} onClick={submit}>
        {TEXTS.create}
      </DialogButtons>
    </>
  );
}

function useCreation({ draft: { id, values }, onChange, onSubmit, onLeave, onContinue }: OpenDialogProps) {
  const form = useRef<TodoFormHandle>(null);
  const [errors, setErrors] = useState<FieldErrors>({});
  const [isSubmitting, setIsSubmitting] = useState(false);
  // The second of two quick clicks can come before the button is drawn disabled.
  const isUnderWay = useRef(false);

  const change: FormChangeListener = (changed, { fields }) => {
    onChange(id, changed);
    setErrors((shown) => withoutErrorsOf(fields, shown));
  };
  const readForm = async () => {
    const read = (await form.current?.getValue()) ?? values;
    const failures = todoValidationSchema.validate(read);
    setErrors(validationErrorsToFields(failures));
    return failures.length === 0 ? read : undefined;
  };
  const submit = async () => {
    if (isUnderWay.current) return;
    isUnderWay.current = true;
    setIsSubmitting(true);
    try {
      await onSubmit(id, readForm);
    } catch (error) {
      notifyError(errorMessage(error) || '创建待办失败');
    } finally {
      isUnderWay.current = false;
      setIsSubmitting(false);
    }
  };
  // A picture that could not be stored is no reason to stay.
  const reportLastKeys = () => form.current?.getValue().catch(() => undefined);
  const leave = async () => {
    await reportLastKeys();
    onLeave();
  };
  const goOn = async (leftId: TodoDraft['id']) => {
    await reportLastKeys();
    onContinue(leftId);
  };
  return { form, errors, isSubmitting, change, submit, leave, goOn };
}
