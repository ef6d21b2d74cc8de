import Box from '@mui/material/Box';
import { useMemo } from 'react';
import { fetchTodoStats } from '../../../api/todos';
import { countMessages } from '../../../store/main/conversations';
import { useStore } from '../../../store/useStore';
import { useAnswer } from '../../../utils/hooks/useAnswer';
import { Caption } from '../../shared/texts';

/** How much of the user's the assistant has to work with. */
export function MaterialCounts() {
  const notes = useStore((state) => state.notes);
  const noteCount = useMemo(() => notes.filter((note) => !note.is_deleted).length, [notes]);
  const conversations = useStore((state) => state.aiConversations);
  const todos = useAnswer(fetchTodoStats, { failure: '读取待办数量失败' });
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '4px 20px' }}>
      <Count value={noteCount} label="篇笔记" />
      {todos && <Count value={todos.pending} label="项待办" />}
      <Count value={conversations.filter((one) => countMessages(one) !== 0).length} label="段对话" />
    </Box>
  );
}

/**
 * Digits of equal width keep the label from moving when a number changes.
 */
function Count({ value, label }: { readonly value: number; readonly label: string }) {
  return (
    <Caption>
      <Box
        component="span"
        sx={{ fontSize: '18px', fontWeight: 650, fontVariantNumeric: 'tabular-nums', color: 'text.primary' }}
      >
        {value}
      </Box>{' '}
      {label}
    </Caption>
  );
}
