/*
 * Lists notes as the rows of a card, or says in a text that there are none. A click on a row goes
 * through OpenTargetContext, so the host decides how the note opens.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import type { PageNote } from '../../../common/types/notes/note';
import { homeNoteTitle } from '../data/noteFacts';
import { ownClick, useCardActions } from './cardContexts';
import { EmptyText, oneLineSx, rowSx, smallSx } from './pieces';

export function HomeNoteRow({ note, meta }: { readonly note: PageNote; readonly meta?: string }) {
  const { openNoteFromHome } = useCardActions();
  // ownClick keeps the click from also opening the target of the card around the row.
  return (
    <ButtonBase onClick={ownClick(() => openNoteFromHome(note))} sx={rowSx}>
      <Box component="span" sx={{ ...oneLineSx, flex: 1 }}>
        {homeNoteTitle(note)}
      </Box>
      {meta && (
        <Box component="span" sx={{ ...oneLineSx, ...smallSx, maxWidth: '45%' }}>
          {meta}
        </Box>
      )}
    </ButtonBase>
  );
}

interface HomeNoteRowsProps {
  readonly notes: readonly PageNote[];
  readonly metaOf?: (note: PageNote) => string;
  readonly emptyText: string;
}

export function HomeNoteRows({ notes, metaOf, emptyText }: HomeNoteRowsProps) {
  if (notes.length === 0) return <EmptyText>{emptyText}</EmptyText>;
  // Without metaOf, or when it gives '', the second span is left out and the title has the whole
  // row.
  return notes.map((note) => <HomeNoteRow key={note.id} note={note} meta={metaOf?.(note)} />);
}
