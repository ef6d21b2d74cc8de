/*
 * Draws one subtask with a checkbox, its text and a button to delete it. The checkbox and a double
 * click on the row lead to the same `onToggle`, and the state shown comes from the props alone.
 */
import Box from '@mui/material/Box';
import Checkbox from '@mui/material/Checkbox';
import CircularProgress from '@mui/material/CircularProgress';
import type { MouseEvent } from 'react';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { TrashIcon } from '../../icons/trashIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { ellipsisSx } from '../../ui/styles/ellipsisSx';
import { onFirstClick } from '../../utils/dom/onFirstClick';

interface SubtaskRowProps {
  readonly subtask: TodoRecord;
  /**
   * The checkbox turns transparent and the spinner is laid over it in the same grid cell, so the
   * row does not shift.
   */
  readonly isToggling: boolean;
  readonly onToggle: () => void;
  readonly onDelete: () => void;
}

export function SubtaskRow({ subtask, isToggling, onToggle, onDelete }: SubtaskRowProps) {
  const { content } = subtask;
  // An open subtask gets `undefined` for `data-done`, which leaves the attribute out. React would
  // write `false` as text, and the `[data-done]` rule would then strike the row through.
  const isDone = Boolean(subtask.is_completed);
  const toggleByText = ({ target }: MouseEvent) => {
    // The checkbox and the button answer to clicks themselves, so a double click on them must not
    // toggle once more. `closest` also catches a click on an icon inside them.
    if (target instanceof Element && !target.closest('button, .subtask-tick')) onToggle();
  };
  return (
    <Box component="li" data-done={isDone || undefined} onDoubleClick={toggleByText} sx={rowSx}>
      <span className="subtask-tick">
        {/* It stays beneath the spinner, because it holds the keyboard's focus. */}
        <Checkbox
          size="small"
          checked={isDone}
          onChange={onToggle}
          slotProps={{ input: { 'aria-label': content } }}
          style={isToggling ? { opacity: 0 } : undefined}
        />
        {isToggling && <CircularProgress size={15} />}
      </span>
      <span className="subtask-text" title={content}>
        {content}
      </span>
      <CompactIconButton
        size="sm"
        tone="danger"
        aria-label={`删除子任务：${content}`}
        onClick={onFirstClick(onDelete)}
      >
        <TrashIcon />
      </CompactIconButton>
    </Box>
  );
}

/**
 * Buttons are dimmed until the row is pointed at or holds the focus, so they stay visible to the
 * keyboard and on touch screens. The text needs `minWidth: 0` to shrink and be cut off instead of
 * pushing the button out.
 */
const rowSx = {
  display: 'flex',
  alignItems: 'center',
  gap: '4px',
  height: '32px',
  padding: '0 6px 0 2px',
  borderRadius: '8px',
  fontSize: '13px',
  userSelect: 'none',
  '&:hover': { backgroundColor: 'action.hover' },
  '&:not(:hover, :focus-within) button': { opacity: 0.4 },
  '& .subtask-tick': { display: 'grid', placeItems: 'center', '& > *': { gridArea: '1 / 1' } },
  '& .MuiCheckbox-root': { padding: '6px' },
  '& .subtask-text': {
    flex: 1,
    minWidth: 0,
    ...ellipsisSx,
  },
  '&[data-done] .subtask-text': { textDecoration: 'line-through', opacity: 0.62, color: 'text.secondary' },
} as const;
