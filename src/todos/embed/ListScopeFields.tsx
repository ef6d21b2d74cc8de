import TextField from '@mui/material/TextField';
import Typography from '@mui/material/Typography';
import type { TodoRecord } from '../../../common/types/todos/todo';
import type { TodoListChoice } from '../../markdown/dialect/todoEmbed';
import { SegmentedControl } from '../../ui/SegmentedControl';
import { itemRef, type LinkedItem } from '../../utils/links/itemLinks';
import { resolveTodoListScope } from '../../utils/links/todoScopes';

export interface ListScope {
  readonly kind: 'note' | 'tag' | 'all';
  readonly tag: string;
}

interface ListScopeFieldsProps {
  readonly scope: ListScope;
  readonly todos: readonly TodoRecord[];
  readonly sourceNote?: LinkedItem | null;
  readonly onChange: (scope: ListScope) => void;
}

/**
 * The first entry is left out when there is no source note.
 */
const KINDS = [
  { value: 'note', label: '当前笔记' },
  { value: 'tag', label: '标签' },
  { value: 'all', label: '全部' },
] as const;

/** Chooses which todos a list shows. */
export function ListScopeFields({ scope, todos, sourceNote, onChange }: ListScopeFieldsProps) {
  const { reference } = toListChoice(scope, sourceNote);
  // The source note is the only note a scope can name here, so no other needs to be passed.
  const { length } = resolveTodoListScope(todos, reference, sourceNote ? [sourceNote] : []);
  return (
    <>
      <SegmentedControl
        fullWidth
        ariaLabel="清单范围"
        options={KINDS.filter(({ value }) => sourceNote || value !== 'note')}
        value={scope.kind}
        onChange={(kind) => onChange({ ...scope, kind })}
      />
      {scope.kind === 'tag' && (
        <TextField
          autoFocus
          size="small"
          label="标签"
          value={scope.tag}
          onChange={({ target }) => onChange({ ...scope, tag: target.value })}
        />
      )}
      <Typography variant="body2" color="textSecondary">
        {length} 条任务；清单会随新增、勾选和编辑自动更新。
      </Typography>
    </>
  );
}

export function toListChoice({ kind, tag }: ListScope, sourceNote?: LinkedItem | null): TodoListChoice {
  if (kind === 'tag')
    return { kind: 'list', reference: `tag/${tag.trim()}`, content: `${tag.trim()} · 待办` };
  if (kind === 'all' || !sourceNote) return { kind: 'list', reference: 'all', content: '全部待办' };
  const content = `${sourceNote.title || '当前笔记'} · 待办`;
  return { kind: 'list', reference: `note/${itemRef(sourceNote)}`, content };
}
