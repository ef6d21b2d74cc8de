/*
 * A button that switches between notes and trash; the parent holds isOpen and changes it in
 * onToggle. The label names where a click leads, and the tooltip adds the count, as in '回收站（3）'.
 * The dot shows just while the trash is closed and holds something.
 */
import Badge from '@mui/material/Badge';
import IconButton from '@mui/material/IconButton';
import Tooltip from '@mui/material/Tooltip';
import { TrashIcon } from '../../icons/trashIcons';
import { useStore } from '../../store/useStore';

interface TrashToggleProps {
  readonly isOpen: boolean;
  readonly onToggle: () => void;
}

/** Goes from the notes to the trash and back. */
export function TrashToggle({ isOpen, onToggle }: TrashToggleProps) {
  const count = useStore((state) => state.trashNotes.length);
  const label = isOpen ? '返回笔记' : '回收站';
  return (
    <Tooltip title={count > 0 ? `${label}（${count}）` : label}>
      <IconButton
        aria-label={label}
        aria-pressed={isOpen}
        color={isOpen ? 'primary' : 'default'}
        onClick={onToggle}
      >
        <Badge variant="dot" invisible={isOpen || count === 0} slotProps={{ badge: { sx: dotSx } }}>
          <TrashIcon fontSize="small" />
        </Badge>
      </IconButton>
    </Tooltip>
  );
}

/**
 * Overrides the badge's own size and offset to get a small grey dot.
 */
const dotSx = {
  top: '2px',
  right: '2px',
  minWidth: 0,
  width: '6px',
  height: '6px',
  backgroundColor: 'text.disabled',
} as const;
