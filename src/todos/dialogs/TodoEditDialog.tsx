import Button from '@mui/material/Button';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import { useRef } from 'react';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { getTodoTagSuggestions } from '../../api/todos';
import { messagesZhCN } from '../../i18n/messagesZhCN';
import { useOnLeaving } from '../../store/saving/useOnLeaving';
import { thinScrollbarSx } from '../../ui/styles/scrollbars';
import { itemRef } from '../../utils/links/itemLinks';
import { isSubtask } from '../../utils/links/todoScopes';
import { TodoFormFields, type TodoFormHandle } from '../form/TodoFormFields';
import { CompletionHistory } from './CompletionHistory';
import { LinkedNotesSection } from './LinkedNotesSection';
import { SubtasksBox } from './SubtasksBox';
import { TodoActionsMenu } from './TodoActionsMenu';
import type { TodoEditHost } from './TodoEditSession';
import { useTodoEditSession } from './useTodoEditSession';

interface TodoEditDialogProps extends TodoEditHost {
  /** A newer record of the same todo leaves alone what the user has changed. */
  readonly todo: TodoRecord | null;
  readonly open: boolean;
}

/**
 * Texts of the title and the footer buttons.
 */
const TEXTS = messagesZhCN.todo.dialog;

/** Everything about one todo: its fields, its notes, its subtasks, its completion. */
export function TodoEditDialog({ todo, open, ...host }: TodoEditDialogProps) {
  return todo && open && <OpenDialog key={todo.id} todo={todo} {...host} />;
}

function OpenDialog({ todo: given, ...host }: TodoEditHost & { readonly todo: TodoRecord }) {
  const form = useRef<TodoFormHandle>(null);
  const { session, todo, values, errors, subtasks, togglingId, activity, ...typed } = useTodoEditSession(
    given,
    host,
    form,
  );
  // Resolves to false when validation or storing fails. The notes section also uses it before
  // navigating, so a form that can't be saved keeps the user here.
  const save = () => session.save(form.current);
  const isSaving = activity === 'saving';
  // Stricter than `isSaving`: completing and deleting also disable the footer, since the session
  // refuses a second activity while one runs.
  const isIdle = activity === null;
  useOnLeaving(() => session.keepTyped(form.current));
  // Escape and a click beside the dialog do nothing during a save; otherwise the session asks
  // first if something typed would be lost.
  const dismiss = () => !isSaving && session.dismiss(form.current);

  return (
    <Dialog open fullWidth maxWidth="sm" onClose={dismiss}>
      <DialogTitle>{TEXTS.editTitle}</DialogTitle>
      <DialogContent
        sx={{ ...thinScrollbarSx, scrollbarGutter: 'auto', '& > section': { marginTop: '16px' } }}
      >
        <TodoFormFields
          ref={form}
          mode="edit"
          identity={itemRef(todo)}
          value={values}
          errors={errors}
          getTagSuggestions={getTodoTagSuggestions}
          onChange={session.changeValues}
          onSubmit={save}
        />
        <LinkedNotesSection todo={todo} description={values.description} onBeforeNavigate={save} />
        <SubtasksBox
          subtasks={subtasks}
          newSubtask={typed.newSubtask}
          unsavedSubtasks={typed.unsavedSubtasks}
          togglingId={togglingId}
          // No list would show what stands below it.
          canAdd={Boolean(todo.sync_id) && !isSubtask(todo)}
          actions={session.subtasks}
        />
        <CompletionHistory todo={todo} />
      </DialogContent>
      <DialogActions sx={{ paddingTop: '8px' }}>
        <TodoActionsMenu todo={todo} subtasks={subtasks} disabled={!isIdle} actions={session} />
        <Button disabled={!isIdle} onClick={() => session.cancel()} sx={{ color: 'text.secondary' }}>
          {TEXTS.cancel}
        </Button>
        <Button variant="contained" disableElevation disabled={!isIdle} onClick={save}>
          {isSaving ? TEXTS.saving : TEXTS.save}
        </Button>
      </DialogActions>
    </Dialog>
  );
}
