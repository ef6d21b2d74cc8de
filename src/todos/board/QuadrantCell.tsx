import Box from '@mui/material/Box';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import type { ReactElement } from 'react';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { useI18n } from '../../i18n/translate';
import { useStillRows } from '../../store/todos/ticks';
import { colorDotSx } from '../../ui/styles/colorDotSx';
import { ellipsisSx } from '../../ui/styles/ellipsisSx';
import { TodoRows } from '../shared/TodoRows';
import type { TodoDrag } from '../shared/useTodoDrag';
import { CARD_HEIGHT } from './cardStyles';
import type { Quadrant } from './quadrants';

interface QuadrantCellProps {
  readonly quadrant: Quadrant;
  readonly todos: readonly TodoRecord[];
  readonly drag: TodoDrag;
  /**
   * Called by the list for a row it shows. The `tabIndex` comes from the list too and has to reach
   * the card, or the keyboard can't get to it.
   */
  readonly drawCard: (todo: TodoRecord, place: { readonly tabIndex: number }) => ReactElement;
}

/** Takes the cards of the board by the browser's drag and drop. Rows of the list find it by `data-todo-quadrant`. */
export function QuadrantCell({ quadrant, todos, drag, drawCard }: QuadrantCellProps) {
  const { t } = useI18n();
  const { key, flags, color } = quadrant;
  const title = t(quadrant.titleKey);
  const rows = useStillRows(todos);

  return (
    <Box
      component="section"
      aria-label={title}
      data-todo-quadrant={key}
      data-drag-over={drag.isDragOver(key)}
      onDragOver={(event) => drag.handleDragOver(event, key)}
      onDragLeave={drag.handleDragLeave}
      onDrop={(event) => drag.handleDropQuadrant(event, flags)}
      sx={(theme) => cellSx(theme, color)}
    >
      <Box component="header" sx={HEADER_SX}>
        <Box sx={{ ...colorDotSx(8), backgroundColor: color }} />
        <Box component="h2" title={title} sx={[LINE_SX, { fontSize: '14px', fontWeight: 650 }]}>
          {title}
        </Box>
        <Box role="img" aria-label={`${todos.length} 项待办`} sx={COUNT_SX}>
          {todos.length}
        </Box>
        <Box sx={[LINE_SX, { gridColumn: 2, fontSize: '12px', color: 'text.secondary' }]}>
          {t(quadrant.subtitleKey)}
        </Box>
      </Box>
      {rows.length === 0 ? (
        <Box sx={EMPTY_SX}>{t('quadrant.empty')}</Box>
      ) : (
        <TodoRows
          todos={rows}
          label={title}
          rowHeight={CARD_HEIGHT}
          gap={6}
          drawRow={drawCard}
          place={`quadrant ${key}`}
          sx={bodySx(color)}
        />
      )}
    </Box>
  );
}

/**
 * The hidden overflow cuts the list off at the rounded corners. The two attributes in the selector
 * give the same look to both kinds of drag, the browser's own and that of rows from the list.
 */
function cellSx({ palette, custom }: Theme, color: string): CSSObject {
  return {
    display: 'flex',
    flexDirection: 'column',
    overflow: 'hidden',
    borderRadius: '14px',
    border: `1px solid ${palette.divider}`,
    backgroundColor: custom.surface.inset,
    transition: 'background-color 180ms ease, box-shadow 180ms ease',
    // An outline, so that nothing moves under the pointer.
    '&[data-drag-over="true"], &[data-global-drag-over="true"]': {
      outline: `2px dashed ${color}`,
      outlineOffset: '-2px',
      backgroundColor: alpha(color, 0.06),
      boxShadow: `0 0 18px ${alpha(color, 0.18)}`,
    },
  };
}

/**
 * Takes the height that the header leaves. The track ends 10px above the bottom, which keeps the
 * scrollbar out of the rounded corner, and the thumb stays at least 28px high however long the
 * list is.
 */
function bodySx(color: string): CSSObject {
  return {
    flex: 1,
    padding: '2px 4px 10px 10px',
    '&::-webkit-scrollbar-track': { marginBottom: '10px' },
    '&::-webkit-scrollbar-thumb': { minHeight: '28px', backgroundColor: alpha(color, 0.28) },
    '&::-webkit-scrollbar-thumb:hover, &::-webkit-scrollbar-thumb:active': {
      backgroundColor: alpha(color, 0.5),
    },
  };
}

/**
 * Three columns: the dot, the title with the space that is left, and the number. The subtitle is
 * put into column 2 and so falls into a second row, right under the title.
 */
const HEADER_SX = {
  display: 'grid',
  gridTemplateColumns: 'auto minmax(0, 1fr) auto',
  alignItems: 'center',
  columnGap: '8px',
  padding: '12px 16px 8px',
  lineHeight: 1.45,
} as const;

/**
 * The margin of 0 takes away the one that browsers give an `h2`.
 */
const LINE_SX = { margin: 0, ...ellipsisSx } as const;
/**
 * Digits of equal width keep the number from jittering as it changes.
 */
const COUNT_SX = {
  color: 'text.secondary',
  fontSize: '13px',
  fontWeight: 600,
  fontVariantNumeric: 'tabular-nums',
};
/**
 * Fills the rest of the cell like the list would. The padding below lifts the text a little above
 * the middle.
 */
const EMPTY_SX = {
  flex: 1,
  display: 'grid',
  placeItems: 'center',
  paddingBottom: '32px',
  color: 'text.disabled',
  fontSize: '13px',
};
