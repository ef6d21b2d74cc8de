import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import type { ReferringNote } from './referringNotes';

interface ReferringNoteListProps {
  readonly caption: string;
  readonly notes: readonly ReferringNote[];
  readonly onSelect: (id: ReferringNote['id']) => void;
  readonly renderAction?: (id: ReferringNote['id']) => ReactNode;
}

/** A section of the details, with its divider. An empty one takes no room. */
export function ReferringNoteList({ caption, notes, onSelect, renderAction }: ReferringNoteListProps) {
  if (notes.length === 0) return null;
  return (
    <Box
      component="section"
      aria-label={caption}
      sx={{ padding: '10px 8px 8px', borderTop: 1, borderColor: 'divider' }}
    >
      <Typography
        variant="caption"
        component="h3"
        color="textSecondary"
        sx={{ padding: '0 8px 4px', fontWeight: 600 }}
      >
        {`${caption} · ${notes.length}`}
      </Typography>
      {notes.map(({ id, title, snippet }) => (
        <div key={id} style={rowStyle}>
          <ButtonBase onClick={() => onSelect(id)} sx={noteSx}>
            <span>{title}</span>
            {snippet && <small>{snippet}</small>}
          </ButtonBase>
          {renderAction?.(id)}
        </div>
      ))}
    </Box>
  );
}

const rowStyle = { display: 'flex', alignItems: 'center', gap: 2 } as const;

const noteSx = {
  flex: 1,
  minWidth: 0,
  display: 'block',
  padding: '5px 8px',
  borderRadius: '8px',
  textAlign: 'left',
  font: 'inherit',
  fontSize: '13px',
  lineHeight: 1.5,
  '&:hover, &:focus-visible': { backgroundColor: 'action.hover' },
  '& > span:first-of-type, & > small': {
    display: 'block',
    overflow: 'hidden',
    textOverflow: 'ellipsis',
    whiteSpace: 'nowrap',
  },
  '& > small': { fontSize: '12px', color: 'text.secondary' },
} as const;
