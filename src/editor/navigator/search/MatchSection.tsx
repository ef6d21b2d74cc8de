/*
 * Lists the matches of a search, with buttons for the previous and the next one, and draws just a
 * window of rows. Scrolling sets the top row, from which the slice of matches follows; a spacer as
 * high as all rows together keeps the scrollbar true, and each drawn row is placed in it by its
 * index. A change of the current match scrolls the list, which moves the window in turn.
 */
import Box from '@mui/material/Box';
import { alpha, styled } from '@mui/material/styles';
import { useLayoutEffect, useRef, useState } from 'react';
import { ChevronDownIcon } from '../../../icons/controlIcons';
import { ChevronUpIcon } from '../../../icons/headerIcons';
import { accentTextColor } from '../../../theme/accentTextColor';
import { CompactIconButton } from '../../../ui/CompactIconButton';
import { scrollbarSx } from '../../../ui/styles/scrollbars';
import { snippetAround } from '../excerpts';
import { Row, Section, TwoLines } from '../listParts';
import type { SearchState } from './NoteSearch';

interface MatchSectionProps extends SearchState {
  readonly onGoTo: (index: number) => void;
}

/**
 * Has to be the real height of a row, as positions, scrolling and the total height are multiples
 * of it. Two lines of 18 px with 5 px of padding above and below make 46.
 */
const ROW_HEIGHT = 46;
const ROWS_IN_SIGHT = 7;
const SPARE_ROWS = 6;

/** A single letter has tens of thousands of matches, so only the rows in sight are drawn. */
export function MatchSection({ matches, current, onGoTo }: MatchSectionProps) {
  const list = useRef<HTMLDivElement>(null);
  const [topRow, setTopRow] = useState(0);
  // Scrolled to 460 px, the top row is 10, and rows 4 to 22 are drawn.
  const first = Math.max(0, topRow - SPARE_ROWS);
  const drawn = matches.slice(first, topRow + ROWS_IN_SIGHT + SPARE_ROWS);

  useLayoutEffect(() => {
    if (!list.current) return;
    const { scrollTop, clientHeight } = list.current;
    const top = current * ROW_HEIGHT;
    // Moves no further than needed. With a height of 322 px and no scrolling yet, row 10 begins at
    // 460 and gives 460 + 46 - 322 = 184, which puts it at the bottom edge; a row above the view
    // comes to the top edge.
    list.current.scrollTop = Math.min(top, Math.max(scrollTop, top + ROW_HEIGHT - clientHeight));
  }, [current]);

  // These can ask for -1 or for the number of matches, so the callback has to cope with an index
  // just outside the list.
  const buttons = (
    <>
      <CompactIconButton size="sm" title="上一个 (Shift+Enter)" onClick={() => onGoTo(current - 1)}>
        <ChevronUpIcon />
      </CompactIconButton>
      <CompactIconButton size="sm" title="下一个 (Enter)" onClick={() => onGoTo(current + 1)}>
        <ChevronDownIcon />
      </CompactIconButton>
    </>
  );
  return (
    <Section caption={`正文内容（${current + 1}/${matches.length}）`} buttons={buttons}>
      <Box
        ref={list}
        onScroll={({ currentTarget }) => setTopRow(Math.floor(currentTarget.scrollTop / ROW_HEIGHT))}
        sx={{
          ...scrollbarSx,
          scrollbarGutter: 'auto',
          maxHeight: ROWS_IN_SIGHT * ROW_HEIGHT,
          overflowY: 'auto',
        }}
      >
        <div style={{ position: 'relative', height: matches.length * ROW_HEIGHT }}>
          {drawn.map(({ text, at, length }, offset) => {
            // Counted among all matches, not the drawn ones, or the row's position and its click
            // would be off once the list is scrolled.
            const index = first + offset;
            const { before, mid, after } = snippetAround(text, at, length);
            return (
              <MatchRow
                key={index}
                type="button"
                aria-current={index === current}
                style={{ top: index * ROW_HEIGHT }}
                onClick={() => onGoTo(index)}
              >
                <TwoLines>
                  {before}
                  <b>{mid}</b>
                  {after}
                </TwoLines>
              </MatchRow>
            );
          })}
        </div>
      </Box>
    </Section>
  );
}

const MatchRow = styled(Row)(({ theme }) => ({
  position: 'absolute',
  height: ROW_HEIGHT,
  color: theme.palette.text.secondary,
  '& b': { color: accentTextColor(theme) },
  '&[aria-current=true]': { backgroundColor: alpha(theme.palette.primary.main, 0.12) },
}));
