/*
 * Draws the groups it is handed as a listbox with one heading per category, or a notice when there
 * are no groups. It keeps no state of its own: the pointer's moves and clicks on a row go back to
 * the owner through select and run, and the owner passes the new selection down again.
 */
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import type { ShortcutTable } from '../../../common/types/system/shortcut';
import { SearchIcon } from '../../icons/listIcons';
import { CommandRow } from './CommandRow';
import type { CommandGroup } from './findCommands';
import type { PaletteCommand } from './paletteCommand';

export const LIST_ID = 'zezar-palette-list';

interface CommandListProps {
  readonly groups: readonly CommandGroup[];
  /**
   * Compared by identity with the commands in the groups, so it has to be the same object and not
   * an equal copy.
   */
  readonly selected: PaletteCommand | undefined;
  readonly shortcuts: ShortcutTable;
  readonly select: (command: PaletteCommand) => void;
  readonly run: (command: PaletteCommand) => void;
}

export function CommandList({ groups, selected, shortcuts, select, run }: CommandListProps) {
  // Groups arrive without empty ones among them, so an empty array means that no command matched.
  if (groups.length === 0) return <NothingFound />;
  return (
    // A press leaves the focus in the field.
    <Box
      id={LIST_ID}
      role="listbox"
      aria-label="命令"
      onMouseDown={(event) => event.preventDefault()}
      sx={listSx}
    >
      {groups.map(({ category, commands }) => (
        <Box key={category} role="group" aria-label={category}>
          <Box aria-hidden sx={headingSx}>
            <span>{category}</span>
            <span>{commands.length}</span>
          </Box>
          {commands.map((command) => (
            <CommandRow
              key={command.id}
              command={command}
              shortcut={command.findKey?.(shortcuts)}
              isSelected={command === selected}
              onSelect={() => select(command)}
              onRun={() => run(command)}
            />
          ))}
        </Box>
      ))}
    </Box>
  );
}

function NothingFound() {
  return (
    <Box role="status" sx={{ padding: '36px 16px 40px', textAlign: 'center' }}>
      <SearchIcon sx={{ fontSize: '44px', color: 'text.disabled' }} />
      <Typography sx={{ fontSize: '14px', fontWeight: 500 }}>没有找到匹配的命令</Typography>
      <Typography variant="caption" color="textSecondary">
        试试搜索视图、系统动作或插件名称
      </Typography>
    </Box>
  );
}

/**
 * With minHeight 0 the list can shrink below its content and scroll inside the panel. The scroll
 * padding stops a row 36px short of the top edge, which leaves room for a heading above it.
 */
const listSx = {
  minHeight: 0,
  overflowY: 'auto',
  padding: '0 8px 8px',
  scrollPadding: '36px 0 8px',
} as const;

const headingSx = {
  display: 'flex',
  justifyContent: 'space-between',
  padding: '10px 10px 4px',
  fontSize: '11px',
  fontWeight: 600,
  letterSpacing: '0.08em',
  textTransform: 'uppercase',
  color: 'text.secondary',
} as const;
