/*
 * Lists the versions of a note as buttons, each with its time, length and title. It keeps no
 * state: the parent passes the selected id and learns of a click through onSelect. The order is
 * that of the array it is given.
 */
import List from '@mui/material/List';
import ListItemButton from '@mui/material/ListItemButton';
import ListItemText from '@mui/material/ListItemText';
import type { NoteVersionSummary } from '../../../common/types/notes/noteHistory';
import { scrollbarSx } from '../../ui/styles/scrollbars';

interface VersionListProps {
  readonly versions: readonly NoteVersionSummary[];
  readonly selectedId: number | undefined;
  readonly disabled: boolean;
  readonly onSelect: (id: number) => void;
}

const TIME: Intl.DateTimeFormatOptions = {
  month: 'short',
  day: 'numeric',
  hour: '2-digit',
  minute: '2-digit',
};

/**
 * A length of null is shown as 0, and an empty title gets a placeholder. The time follows the
 * language of the browser. Disabling applies to all entries at once, so the choice can't change
 * under a running restore.
 */
export function VersionList({ versions, selectedId, disabled, onSelect }: VersionListProps) {
  return (
    <List aria-label="历史版本" component="nav" dense sx={listSx}>
      {versions.map(({ id, created_at, title, length }) => (
        <ListItemButton
          key={id}
          selected={id === selectedId}
          aria-current={id === selectedId}
          disabled={disabled}
          onClick={() => onSelect(id)}
          sx={{ borderRadius: '8px', marginBottom: '2px', paddingX: '12px' }}
        >
          <ListItemText
            primary={new Date(created_at).toLocaleString(navigator.language, TIME)}
            secondary={`${length ?? 0} 字符 · ${title || '未命名笔记'}`}
            slotProps={{
              primary: { sx: { fontWeight: 600 } },
              secondary: { noWrap: true, variant: 'caption', component: 'p' },
            }}
          />
        </ListItemButton>
      ))}
    </List>
  );
}

/**
 * On narrow screens the list is a strip at most 140 high with a line below it; from sm up it is a
 * column 210 wide with the line on its right. The scrollbarGutter must follow the spread to win
 * over a value from there.
 */
const listSx = {
  ...scrollbarSx,
  scrollbarGutter: 'auto',
  flexShrink: 0,
  width: { sm: 210 },
  maxHeight: { xs: 140, sm: 'none' },
  padding: '8px',
  overflowY: 'auto',
  borderStyle: 'solid',
  borderWidth: { xs: '0 0 1px', sm: '0 1px 0 0' },
  borderColor: 'divider',
} as const;
