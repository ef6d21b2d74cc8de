import Alert from '@mui/material/Alert';
import Dialog from '@mui/material/Dialog';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import TextField from '@mui/material/TextField';
import Typography from '@mui/material/Typography';
import { type KeyboardEvent, useState } from 'react';
import type { TodoReferenceKind } from '../../markdown/dialect/todoEmbed';
import { useTodoCache } from '../../store/todos/useTodoCache';
import { DialogButtons } from '../../ui/DialogButtons';
import { useCloseOrAsk } from '../../ui/notify/closeOrAsk';
import { SegmentedControl } from '../../ui/SegmentedControl';
import { isImeComposing } from '../../utils/dom/isImeComposing';
import { keepEvents } from '../../utils/dom/keepEvents';
import { type ListScope, ListScopeFields, toListChoice } from './ListScopeFields';
import { TodoMatches, useTodoMatches } from './TodoMatches';
import { type TodoChoiceHost, useTodoChoice } from './useTodoChoice';

interface InsertTodoDialogProps extends TodoChoiceHost {
  readonly open: boolean;
  readonly initialText?: string;
  readonly initialKind?: TodoReferenceKind;
}

const KINDS = [
  { value: 'single', label: '单条待办' },
  { value: 'list', label: '待办清单' },
] as const;

/** Chooses what a note is to refer to: a todo, a new one, or a list. */
export function InsertTodoDialog(props: InsertTodoDialogProps) {
  // Closing unmounts the dialog and another initial text gives it a new key, so kind, scope and
  // query start over from the props each time.
  return props.open && <OpenDialog key={props.initialText} {...props} />;
}

function OpenDialog({ initialText = '', initialKind = 'single', ...host }: InsertTodoDialogProps) {
  const { sourceNote, onClose } = host;
  const { todos, loading, error: cacheError } = useTodoCache();
  const { isBusy, error, choose, chooseNew } = useTodoChoice(host);
  const [kind, setKind] = useState(initialKind);
  const [scope, setScope] = useState<ListScope>({ kind: sourceNote ? 'note' : 'all', tag: '' });
  const [query, setQuery] = useState(initialText);
  const matches = useTodoMatches(todos, query);
  const isList = kind === 'list';
  // No search any more, but a new todo.
  const isWriting = query !== initialText && query.trim() !== '' && matches.length === 0;
  // Escape and a click beside the dialog go through this question; the cancel button calls onClose
  // at once.
  const dismiss = useCloseOrAsk({ hasTyped: isWriting, close: onClose });
  // A tag of nothing but spaces is not complete, while the other two scopes need no text.
  const isComplete = isList ? scope.kind !== 'tag' || scope.tag.trim() !== '' : query.trim() !== '';
  const confirm = () => (isList ? choose(toListChoice(scope, sourceNote)) : chooseNew(query.trim()));
  const confirmByKey = (event: KeyboardEvent) => {
    // Enter on a button or a row of matches must keep its own action, and Enter during IME
    // composition only accepts the characters.
    const isTyping = event.target instanceof HTMLInputElement && !isImeComposing(event);
    if (event.key !== 'Enter' || !isTyping || isBusy || !isComplete) return;
    event.preventDefault();
    const same = isList ? undefined : matches.find(({ content }) => content.trim() === query.trim());
    void (same ? choose(same) : confirm());
  };

  // While a choice is being carried out, Escape and the backdrop do nothing.
  return (
    <Dialog {...keepEvents} open onClose={isBusy ? undefined : dismiss} maxWidth="xs" fullWidth>
      <DialogTitle>{isList ? '插入待办清单' : '引用待办'}</DialogTitle>
      <DialogContent
        onKeyDown={confirmByKey}
        sx={{ display: 'grid', gridTemplateColumns: '100%', gap: '14px', paddingBottom: '10px' }}
      >
        <Typography variant="body2" color="textSecondary">
          引用已有任务，或新建一条。勾选与编辑会同步到待办页。
        </Typography>
        <SegmentedControl fullWidth ariaLabel="插入方式" options={KINDS} value={kind} onChange={setKind} />
        {(error || cacheError) && <Alert severity="error">{error || cacheError}</Alert>}
        {isList ? (
          <ListScopeFields scope={scope} todos={todos} sourceNote={sourceNote} onChange={setScope} />
        ) : (
          <>
            <TextField
              sx={{ marginTop: '6px' }} // Its label stands above its edge.
              autoFocus
              size="small"
              label="搜索待办，或输入新任务"
              disabled={isBusy}
              value={query}
              onChange={({ target }) => setQuery(target.value)}
            />
            <TodoMatches matches={matches} query={query} loading={loading} onChoose={choose} />
          </>
        )}
      </DialogContent>
      <DialogButtons onCancel={onClose} isBusy={isBusy} disabled={!isComplete} onClick={confirm}>
        {isList ? '插入清单' : '新建并插入'}
      </DialogButtons>
    </Dialog>
  );
}
