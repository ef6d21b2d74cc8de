/*
 * Draws the small pieces that cards are put together from: title, secondary line, list, stored
 * text, buttons, failure badge and spinner. None of them holds state; content and handlers come
 * from the caller. Lines and lists share one secondary look, and ShowAllButton is a CardButton
 * with its padding pulled back by negative margins.
 */
import Box from '@mui/material/Box';
import Button, { type ButtonProps } from '@mui/material/Button';
import CircularProgress from '@mui/material/CircularProgress';
import type { Theme } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { ErrorIcon } from '../../../icons/controlIcons';
import { thinScrollbarSx } from '../../../ui/styles/scrollbars';
import { onFirstClick } from '../../../utils/dom/onFirstClick';

interface TextProps {
  readonly children: ReactNode;
  readonly tone?: 'error' | 'warning';
}

const SECONDARY = { fontSize: '12.5px', color: 'text.secondary' } as const;

export function CardTitle({ children }: Pick<TextProps, 'children'>) {
  return <Box sx={{ fontWeight: 550, whiteSpace: 'pre-line' }}>{children}</Box>;
}

export function CardLine({ children, tone }: TextProps) {
  // A tone picks the main shade of its palette colour, so 'error' gives 'error.main'. An empty
  // line is taken out of the layout, so it leaves no extra gap in the card's column.
  const color = tone ? `${tone}.main` : SECONDARY.color;
  return <Box sx={{ ...SECONDARY, color, '&:empty': { display: 'none' } }}>{children}</Box>;
}

export function BulletList({ items }: { readonly items: readonly ReactNode[] }) {
  if (items.length === 0) return null;
  return (
    <Box component="ul" sx={{ ...SECONDARY, margin: 0, paddingLeft: '18px' }}>
      {items.map((item, index) => (
        <li key={index}>{item}</li>
      ))}
    </Box>
  );
}

/** A text that is stored as it stands here, so none of it may be left out. */
export function WholeText({ children }: Pick<TextProps, 'children'>) {
  return <Box sx={wholeTextSx}>{children}</Box>;
}

interface CardButtonProps extends Omit<ButtonProps, 'onClick'> {
  readonly isPrimary?: boolean;
  readonly onClick: () => unknown;
}

/**
 * The remaining props are spread after the defaults, so an sx or size from the caller replaces the
 * one set here as a whole. The handler is taken out of them first, so the spread can't undo the
 * onFirstClick wrapping.
 */
export function CardButton({ isPrimary, onClick, ...button }: CardButtonProps) {
  return (
    <Button
      size="small"
      variant={isPrimary ? 'contained' : 'text'}
      sx={{
        flexShrink: 0,
        gap: '4px',
        minWidth: 0,
        height: 28,
        padding: isPrimary ? '0 14px' : '0 8px',
        fontSize: '12.5px',
        whiteSpace: 'nowrap',
        ...(!isPrimary && !button.color && { color: 'text.secondary' }),
      }}
      onClick={onFirstClick(onClick)}
      {...button}
    />
  );
}

/** Opens what a card leaves out at first. */
export function ShowAllButton(button: Pick<CardButtonProps, 'children' | 'onClick'>) {
  return (
    <Box sx={{ margin: '-4px -8px' }}>
      <CardButton color="primary" {...button} />
    </Box>
  );
}

export function ActionFailedBadge() {
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: '4px', color: 'error.main' }}>
      <ErrorIcon sx={{ fontSize: 14 }} />
      没有成功
    </Box>
  );
}

export function Spinner() {
  return <CircularProgress aria-hidden size={12} thickness={5} color="inherit" sx={spinnerSx} />;
}

const wholeTextSx = {
  ...thinScrollbarSx,
  scrollbarGutter: 'auto',
  maxHeight: 240,
  padding: '4px 8px',
  borderRadius: '8px',
  // A function, so that the shade comes from the theme in force when the text is drawn.
  backgroundColor: ({ custom }: Theme) => custom.surface.inset,
  fontSize: '12.5px',
  whiteSpace: 'pre-wrap',
} as const;

/**
 * Both selectors are needed, since MUI turns the outer element and animates the circle inside it
 * separately.
 */
const spinnerSx = { '@media (prefers-reduced-motion: reduce)': { '&, & circle': { animation: 'none' } } };
