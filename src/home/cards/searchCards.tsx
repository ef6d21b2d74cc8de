/*
 * Draws frequent words and tags as buttons that open a note search. Both cards turn their entries
 * into SearchButton, which shows a label with its count and passes the query to openNoteSearch.
 * The words come ready from the parent, while the tags are gathered here from the notes in the
 * store.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import type { SxProps, Theme } from '@mui/material/styles';
import { useMemo } from 'react';
import { ZezarTagIcon } from '../../icons/appIcons';
import { ChartIcon } from '../../icons/widgetIcons';
import { useStore } from '../../store/useStore';
import { pillButtonSx } from '../../theme/pillButton';
import { sxList } from '../../ui/styles/sxList';
import { ownClick, useCardActions } from '../card/cardContexts';
import { HomeCard, type OpensTarget } from '../card/HomeCard';
import { EmptyText, oneLineSx, smallSx } from '../card/pieces';
import { topTags } from '../data/noteSelections';
import type { WordCount } from '../data/topWords';

/**
 * Takes the first 12 words as they come and does not sort, so words must arrive with the most
 * frequent first. rank counts from 0, so ranks 0 to 2 get the larger type.
 */
export function TopWordsCard({ words, onOpen }: OpensTarget & { readonly words: readonly WordCount[] }) {
  // The side margin of -6px cancels the 6px padding of the word buttons, so their text lines up
  // with the rest of the card.
  return (
    <HomeCard icon={ChartIcon} title="高频词" onOpen={onOpen}>
      {words.length === 0 && <EmptyText>笔记还不够多</EmptyText>}
      <Box sx={{ ...wrapSx, gap: '2px', marginInline: '-6px' }}>
        {words.slice(0, 12).map(({ word, count }, rank) => (
          <SearchButton
            key={word}
            label={word}
            query={word}
            count={count}
            sx={[wordSx, rank < 3 && topWordSx]}
          />
        ))}
      </Box>
    </HomeCard>
  );
}

export function TopTagsCard({ onOpen }: OpensTarget) {
  const notes = useStore((state) => state.notes);
  // Gathers the tags again only when notes changes, not at each redraw.
  const tags = useMemo(() => topTags(notes), [notes]);
  return (
    <HomeCard icon={ZezarTagIcon} title="常用标签" meta={tags.length} onOpen={onOpen}>
      {tags.length === 0 && <EmptyText>给笔记加上标签后，可以从这里快速筛选</EmptyText>}
      <Box sx={{ ...wrapSx, gap: '6px' }}>
        {tags.map(([tag, count]) => (
          <SearchButton key={tag} label={`#${tag}`} query={tag} count={count} sx={tagSx} />
        ))}
      </Box>
    </HomeCard>
  );
}

interface SearchButtonProps {
  readonly label: string;
  /**
   * Apart from label because the two can differ: a tag is shown with a leading # but searched
   * without it.
   */
  readonly query: string;
  readonly count: number;
  /**
   * May be one style, a function of the theme or a list; sxList makes it an array that can be
   * spread.
   */
  readonly sx: SxProps<Theme>;
}

/**
 * The caller's styles are spread last and win over the basic ones. The maxWidth keeps a long word
 * within the card.
 */
function SearchButton({ label, query, count, sx }: SearchButtonProps) {
  const { openNoteSearch } = useCardActions();
  return (
    <ButtonBase
      onClick={ownClick(() => openNoteSearch(query))}
      sx={[{ gap: '4px', maxWidth: '100%' }, ...sxList(sx)]}
    >
      <Box component="span" sx={{ ...oneLineSx, lineHeight: 1.5 }}>
        {label}
      </Box>
      <Box component="span" sx={{ ...smallSx, fontSize: '11px', fontWeight: 400 }}>
        {count}
      </Box>
    </ButtonBase>
  );
}

const wrapSx = { display: 'flex', flexWrap: 'wrap', alignItems: 'baseline' } as const;
/**
 * Follows wordSx in the list and so replaces its 13.5px; the baseline alignment of wrapSx keeps
 * both sizes on one line.
 */
const topWordSx = { fontSize: '17px', fontWeight: 700 } as const;
/**
 * The padding must come after the spread to override one set by pillButtonSx.
 */
const tagSx = (theme: Theme) => ({ ...pillButtonSx(theme), paddingInline: '9px' });

const wordSx = {
  alignItems: 'baseline',
  padding: '2px 6px',
  borderRadius: '7px',
  fontSize: '13.5px',
  '&:hover': { backgroundColor: 'action.selected' },
} as const;
