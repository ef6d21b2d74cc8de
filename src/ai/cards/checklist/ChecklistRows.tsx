/*
 * Lists the items of a checklist, each beside a checkbox, in a box that scrolls once it reaches
 * its height limit. The rows hold no state: ticks are read from and written to the given selection
 * by index, which is also why the index can serve as the key.
 */
import Box from '@mui/material/Box';
import Checkbox from '@mui/material/Checkbox';
import type { ToolArguments } from '../../../../common/types/ai/conversation';
import { thinScrollbarSx } from '../../../ui/styles/scrollbars';
import type { Checklist } from './checklists';
import type { Selection } from './useSelection';

interface ChecklistRowsProps extends Pick<Checklist, 'Item'> {
  readonly items: readonly ToolArguments[];
  readonly selection: Selection<ToolArguments>;
  readonly isLocked: boolean;
  readonly compact?: boolean;
}

/**
 * The label around each row makes a click on its text toggle the box. Enter is handled by hand
 * because a native checkbox reacts to Space alone.
 */
export function ChecklistRows({ items, Item, selection, isLocked, compact }: ChecklistRowsProps) {
  return (
    <Box sx={listSx} style={{ maxHeight: compact ? 240 : 300 }}>
      {items.map((item, index) => (
        <Box component="label" key={index} sx={rowSx}>
          <Checkbox
            size="small"
            checked={selection.isSelected(index)}
            disabled={isLocked}
            onChange={() => selection.toggle(index)}
            onKeyDown={({ key }) => key === 'Enter' && selection.toggle(index)}
            sx={{ padding: 0, marginTop: '1px' }}
          />
          <div style={{ opacity: selection.isSelected(index) ? 1 : 0.45 }}>
            <Item item={item} />
          </div>
        </Box>
      ))}
    </Box>
  );
}

/**
 * The negative margin offsets the rows' 6px side padding.
 */
const listSx = { ...thinScrollbarSx, marginInline: '-6px', overflowY: 'auto' } as const;

/**
 * A locked row has no enabled input, so it loses the pointer and hover effect.
 */
const rowSx = {
  display: 'flex',
  alignItems: 'flex-start',
  gap: '8px',
  padding: '6px',
  borderRadius: '8px',
  userSelect: 'none',
  '&:has(:enabled)': { cursor: 'pointer', '&:hover': { backgroundColor: 'action.hover' } },
  '& > div': { display: 'grid', gap: '2px', flex: 1, minWidth: 0 },
} as const;
