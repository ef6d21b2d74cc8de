import Box from '@mui/material/Box';
import { useStillRows } from '../../store/todos/ticks';
import type { NoteTodoRefs } from '../../utils/links/todoScopes';
import { LinkedTodoRows } from './LinkedTodoRows';

interface LinkedTodosPanelProps {
  readonly references: NoteTodoRefs;
  /** Of the todo cache, like `error`. */
  readonly loading?: boolean;
  readonly error?: string;
}

/** Every todo that belongs to a note. */
export function LinkedTodosPanel(props: LinkedTodosPanelProps) {
  const { tasks, hasReferences } = props.references;
  // Hooks must run in the same order in every render, so this one stands before the early return.
  const rows = useStillRows(tasks);
  if (!hasReferences) return null;
  const status = describeStatus(props);
  return (
    <Box component="section" sx={{ display: 'grid', gridTemplateColumns: '100%', gap: '4px' }}>
      <Box sx={{ fontSize: '12px', fontWeight: 600, color: 'text.secondary' }}>
        关联待办{tasks.length > 0 && ` · ${tasks.length}`}
      </Box>
      <LinkedTodoRows todos={rows} label="关联待办" maxHeight={240} />
      {status && (
        <Box role="status" sx={{ fontSize: '12px', color: 'text.secondary' }}>
          {status}
        </Box>
      )}
    </Box>
  );
}

function describeStatus({ references, loading, error }: LinkedTodosPanelProps): string {
  if (loading) return '正在加载待办…';
  if (error) return '待办加载失败，请稍后重试';
  if (references.missingCount > 0) return `${references.missingCount} 个引用的待办已删除或尚未同步`;
  return references.tasks.length === 0 ? '引用的清单中暂无待办' : '';
}
