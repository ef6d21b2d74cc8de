/*
 * Draws the top row of a card: icon, title, an optional figure or action, and a "more" menu if the
 * host offers items through the context. The open state lives here and is written to
 * data-menu-open, which the WHILE_WANTED selector reads to show the button and fade the figure.
 */
import Box from '@mui/material/Box';
import { type ComponentType, type ReactNode, useContext, useState } from 'react';
import { HomeCardMenuContext } from './cardContexts';
import { HomeCardMoreMenu, WHILE_WANTED } from './HomeCardMoreMenu';
import { oneLineSx } from './pieces';

export interface HomeCardHeaderProps {
  readonly icon: ComponentType;
  readonly title: string;
  /** 0 is left out like nothing. */
  readonly meta?: ReactNode;
  readonly action?: ReactNode;
  /** For a card that can't be clicked as a whole. */
  readonly onHeaderClick?: () => void;
}

export function HomeCardHeader({ icon: Icon, title, meta, action, onHeaderClick }: HomeCardHeaderProps) {
  // Without a provider the context is null, which counts as no items.
  const items = useContext(HomeCardMenuContext)?.items ?? [];
  const [isMenuOpen, setMenuOpen] = useState(false);
  // The button may cover a figure but not an action, which must stay within reach. With items and
  // no action, a meta of 3 gives an overlay; a meta of 0 gives none.
  const isOverlay = items.length > 0 && Boolean(meta) && !action;
  return (
    <Box
      component="header"
      data-menu-open={isMenuOpen}
      onClick={onHeaderClick}
      sx={[headerSx, Boolean(onHeaderClick) && { cursor: 'pointer' }]}
    >
      <Icon />
      <Box component="h2" sx={titleSx}>
        {title}
      </Box>
      {Boolean(meta) && <Box sx={[metaSx, isOverlay && coveredSx]}>{meta}</Box>}
      {action}
      {items.length > 0 && (
        <HomeCardMoreMenu items={items} overlay={isOverlay} open={isMenuOpen} onOpenChange={setMenuOpen} />
      )}
    </Box>
  );
}

/**
 * The overlaid button is positioned absolutely against this row, hence the relative position.
 */
const headerSx = {
  position: 'relative',
  display: 'flex',
  alignItems: 'center',
  minHeight: '24px',
  marginBottom: '10px',
  color: 'text.secondary',
  '& > svg': { fontSize: '15px', marginRight: '7px' },
} as const;

const titleSx = { ...oneLineSx, flex: 1, margin: 0, fontSize: '13px', fontWeight: 700 } as const;

/**
 * Without hover the button has room of its own, so the figure needn't fade.
 */
const coveredSx = { '@media (hover: hover)': { [WHILE_WANTED]: { opacity: 0 } } } as const;

const metaSx = {
  flex: 'none',
  marginLeft: '8px',
  fontSize: '12px',
  fontVariantNumeric: 'tabular-nums',
  transition: 'opacity 140ms ease',
} as const;
