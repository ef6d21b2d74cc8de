import Box from '@mui/material/Box';
import type { CSSObject, Theme } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { CORNER_RADIUS, surfaceOpacity } from '../../../common/desktopCardLook';
import type { DesktopCardAppearance } from '../../../common/types/widgets/desktopCard';
import type { DesktopLook } from './useDesktopAppearance';

export const HIDDEN_SCROLLBAR = { scrollbarWidth: 'none' } as const;

/** Selects a part of a desktop card while the pointer is over the window, or the keyboard is on its controls. */
export const WHILE_POINTED_AT = [
  '[data-pointer-inside]:hover &',
  '[data-pointer-inside="true"] &',
  '[data-pointer-inside]:has([data-desktop-handle] :focus-visible) &',
].join();

interface CardSurfaceProps {
  /** None for the plain window of a widget. */
  readonly look?: DesktopLook;
  readonly children: ReactNode;
}

/** Fills a card's window and scales what is on it. It is opaque: the core makes the whole window see-through. */
export function CardSurface({ look, children }: CardSurfaceProps) {
  return (
    <Box
      data-pointer-inside={look?.isPointerInside}
      sx={[
        { height: '100vh', overflow: 'hidden' },
        look ? (theme) => surfaceSx(theme, look.appearance) : false,
      ]}
    >
      <Box sx={columnSx} style={{ zoom: look?.appearance.scale }}>
        {children}
      </Box>
    </Box>
  );
}

const columnSx = { position: 'relative', height: '100%', display: 'flex', flexDirection: 'column' } as const;

function surfaceSx({ palette }: Theme, appearance: DesktopCardAppearance): CSSObject {
  const isDark = palette.mode === 'dark';
  const edge = isDark ? 'rgba(255,255,255,0.1)' : 'rgba(15,23,42,0.08)';
  const halo = isDark ? '0 1px 2px rgba(0,0,0,0.45)' : '0 1px 2px rgba(255,255,255,0.6)';
  return {
    borderRadius: `${CORNER_RADIUS}px`,
    backgroundColor: isDark ? 'rgb(24,28,36)' : 'rgb(252,252,253)',
    // Not a border, which would take from the height that the content has asked for.
    outline: appearance.blur ? 'none' : `1px solid ${edge}`,
    outlineOffset: '-1px',
    textShadow: surfaceOpacity(appearance) < 0.45 ? halo : undefined,
  };
}
