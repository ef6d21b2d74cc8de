/*
 * Picks one note from the older ones in the store, shows its title, an excerpt and its age, and
 * opens it on request. The candidates are worked out once for each list of notes, while the pick
 * follows the present time and a shift that the button raises.
 */
import Box from '@mui/material/Box';
import { useMemo, useState } from 'react';
import { cutText } from '../../../common/cutText';
import { BookIcon } from '../../icons/widgetIcons';
import { useStore } from '../../store/useStore';
import { cutLinesSx } from '../../ui/styles/cutLinesSx';
import { useCardActions } from '../card/cardContexts';
import { HomeCard } from '../card/HomeCard';
import { EmptyText, oneLineSx, smallSx, TextButton } from '../card/pieces';
import { homeNoteTitle, plainText, timeAgo } from '../data/noteFacts';
import { pickForReview, reviewCandidates } from '../data/noteSelections';

/** An old note for each day, to be read again. */
export function ReviewCard() {
  const notes = useStore((state) => state.notes);
  // The clock is read only when notes changes, so a note that grows old enough meanwhile joins at
  // the next change.
  const candidates = useMemo(() => reviewCandidates(notes, Date.now()), [notes]);
  const [shift, setShift] = useState(0);
  const { openNoteFromHome } = useCardActions();
  // Undefined without candidates; the card then shows the hint and gets no onOpen. The shift may
  // grow past the end of the list.
  const note = pickForReview(candidates, Date.now(), shift);
  // With a single candidate another pick would bring the same note, so the button is left out.
  const action = candidates.length > 1 && <TextButton onClick={() => setShift(shift + 1)}>换一篇</TextButton>;

  return (
    <HomeCard icon={BookIcon} title="温故" action={action} onOpen={note && (() => openNoteFromHome(note))}>
      {note ? (
        <>
          <Box sx={{ ...oneLineSx, fontSize: '14px', fontWeight: 700 }}>{homeNoteTitle(note)}</Box>
          <Box sx={excerptSx}>{cutText(plainText(note), 240)}</Box>
          <Box sx={smallSx}>写于{timeAgo(note.created_at || note.updated_at)}</Box>
        </>
      ) : (
        <EmptyText>笔记攒多一些后，这里会帮你翻出旧笔记重读</EmptyText>
      )}
    </HomeCard>
  );
}

const excerptSx = {
  ...cutLinesSx(4),
  margin: '4px 0 8px',
  fontSize: '13px',
  lineHeight: 1.7,
  color: 'text.secondary',
} as const;
