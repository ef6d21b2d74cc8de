/*
 * Draws a titled section with a count and one row for each referring note. A click on a row
 * reports the id of its note, and the caller decides what follows.
 */
import ButtonBase from '@mui/material/ButtonBase';
import type { ReactNode } from 'react';
import { CountedSection, noteRowSx } from '../../ui/lists/CountedSection';
import type { ReferringNote } from './referringNotes';

interface ReferringNoteListProps {
  readonly caption: string;
  readonly notes: readonly ReferringNote[];
  readonly onSelect: (id: ReferringNote['id']) => void;
  /**
   * Drawn beside the button of the row, not inside it, so a click on the action does not also
   * select the note.
   */
  readonly renderAction?: (id: ReferringNote['id']) => ReactNode;
}

/** A section of the details, with its divider. An empty one takes no room. */
export function ReferringNoteList({ caption, notes, onSelect, renderAction }: ReferringNoteListProps) {
  return (
    <CountedSection title={caption} count={notes.length} sx={{ borderTop: 1, borderColor: 'divider' }}>
      {notes.map(({ id, title, snippet }) => (
        <div key={id} style={rowStyle}>
          <ButtonBase onClick={() => onSelect(id)} sx={noteRowSx}>
            <div>{title}</div>
            {snippet && <small>{snippet}</small>}
          </ButtonBase>
          {renderAction?.(id)}
        </div>
      ))}
    </CountedSection>
  );
}

const rowStyle = { display: 'flex', alignItems: 'center', gap: 2 } as const;
