/*
 * Holds the styles and small elements from which home cards are put together: single-line text,
 * rows, a big figure, a band of labelled values, an empty text and a button. None of them keeps
 * state. Only TextButton handles clicks, and it keeps them from the card around it.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import type { ReactNode } from 'react';
import { ellipsisSx } from '../../ui/styles/ellipsisSx';
import { ownClick } from './cardContexts';

/**
 * A flex item doesn't shrink below its content by default. Without the 0 a long title would push
 * its neighbours aside instead of being cut off.
 */
export const oneLineSx = {
  minWidth: 0,
  ...ellipsisSx,
} as const;

/**
 * Digits of equal width keep the text from shifting when a figure changes.
 */
export const smallSx = {
  fontSize: '12px',
  color: 'text.secondary',
  fontVariantNumeric: 'tabular-nums',
} as const;

/** A row that lights up a little beyond the card's text. */
export const rowSx = {
  display: 'flex',
  alignItems: 'center',
  gap: '8px',
  width: 'calc(100% + 16px)',
  minHeight: '30px',
  marginInline: '-8px',
  paddingInline: '8px',
  borderRadius: '8px',
  fontSize: '13.5px',
  textAlign: 'left',
  '&:hover': { backgroundColor: 'action.hover' },
} as const;

interface BigFigureProps {
  readonly value: ReactNode;
  readonly unit?: string;
  readonly color?: string;
}

/**
 * A value of 0 is drawn like any other, since only the unit is tested. Without a color the figure
 * inherits that of its surroundings.
 */
export function BigFigure({ value, unit, color }: BigFigureProps) {
  return (
    <Box sx={{ display: 'flex', alignItems: 'baseline', flexWrap: 'wrap', columnGap: '8px' }}>
      <Box
        sx={{ fontSize: '28px', fontWeight: 650, lineHeight: 1.2, fontVariantNumeric: 'tabular-nums', color }}
      >
        {value}
      </Box>
      {unit && <Box sx={smallSx}>{unit}</Box>}
    </Box>
  );
}

/** Labels and their values beneath a line. */
export function FooterBand({ rows }: { readonly rows: Readonly<Record<string, ReactNode>> }) {
  // The rows keep the order in which the record was written, except that labels which are whole
  // numbers, such as '7', would come first. Labels can serve as keys because a record holds each
  // just once.
  return (
    <Box sx={{ marginTop: '14px', paddingTop: '10px', borderTop: 1, borderColor: 'divider' }}>
      {Object.entries(rows).map(([label, value]) => (
        <Box
          key={label}
          sx={{ display: 'flex', justifyContent: 'space-between', fontSize: '13px', lineHeight: '24px' }}
        >
          <Box sx={{ color: 'text.secondary' }}>{label}</Box>
          <Box sx={{ fontVariantNumeric: 'tabular-nums' }}>{value}</Box>
        </Box>
      ))}
    </Box>
  );
}

/** Says why a card has nothing to show. */
export function EmptyText({ children }: { readonly children: string }) {
  return <Box sx={{ paddingBlock: '4px', fontSize: '13px', color: 'text.secondary' }}>{children}</Box>;
}

interface TextButtonProps {
  /**
   * Without a handler the button still stops the click, so the card doesn't open.
   */
  readonly onClick?: () => void;
  readonly color?: string;
  readonly children: ReactNode;
}

/** A small button of a card's own. */
export function TextButton({ onClick, color = 'text.secondary', children }: TextButtonProps) {
  return (
    <ButtonBase onClick={ownClick(onClick)} sx={[textButtonSx, { color }]}>
      {children}
    </ButtonBase>
  );
}

/**
 * The negative margin offsets the padding: the hover surface reaches 6px beyond the text on both
 * sides, while the text stays in line with the card's content.
 */
const textButtonSx = {
  flex: 'none',
  gap: '3px',
  height: '24px',
  marginInline: '-6px',
  paddingInline: '6px',
  borderRadius: '7px',
  fontSize: '12px',
  lineHeight: 'inherit', // The browser's own would put Chinese a pixel too low.
  '& svg': { fontSize: '14px' },
  '&:hover': { backgroundColor: 'action.selected' },
} as const;
