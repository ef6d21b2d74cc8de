/*
 * Draws the small row of buttons that changes a card's width, pins it to the desktop or removes
 * it. It keeps no state: `wide` chooses the icon and title, and a click goes straight to the
 * handler from the props. Without `onPinToDesktop` there is no pin button.
 */
import Box from '@mui/material/Box';
import type { CSSObject, Theme } from '@mui/material/styles';
import { CloseIcon, OpenWindowIcon } from '../../icons/controlIcons';
import { outlined } from '../../icons/createAppIcon';
import { CompactIconButton } from '../../ui/CompactIconButton';

const WidenIcon = outlined('WidenIcon', 'M4 12H20M8 8L4 12L8 16M16 8L20 12L16 16');
const NarrowIcon = outlined('NarrowIcon', 'M3 12H10M14 12H21M6 8L10 12L6 16M18 8L14 12L18 16');

export interface CardEditBarProps {
  readonly wide?: boolean;
  readonly onRemove: () => void;
  readonly onToggleWide: () => void;
  readonly onPinToDesktop?: () => void;
}

/** Lies on a card's upper edge while the page is edited. */
export function CardEditBar({ wide, onRemove, onToggleWide, onPinToDesktop }: CardEditBarProps) {
  // The width button is hidden below `md`, because the card's frame spans two columns only from
  // there on.
  return (
    <Box sx={barSx}>
      <CompactIconButton
        title={wide ? '改为窄卡片' : '改为宽卡片'}
        size="sm"
        onClick={onToggleWide}
        sx={{ display: { xs: 'none', md: 'inline-flex' } }}
      >
        {wide ? <NarrowIcon /> : <WidenIcon />}
      </CompactIconButton>
      {onPinToDesktop && (
        <CompactIconButton title="固定到桌面" size="sm" onClick={onPinToDesktop}>
          <OpenWindowIcon />
        </CompactIconButton>
      )}
      <CompactIconButton title="移除卡片" size="sm" tone="danger" onClick={onRemove}>
        <CloseIcon />
      </CompactIconButton>
    </Box>
  );
}

/**
 * Placed against the nearest positioned ancestor, the frame's inner box; the negative `top` lifts
 * it over the edge. `popIn` names only its start, so it ends in the bar's own style.
 */
function barSx({ palette, custom }: Theme): CSSObject {
  return {
    position: 'absolute',
    top: '-13px',
    right: '12px',
    display: 'flex',
    gap: '2px',
    padding: '2px',
    border: `1px solid ${palette.divider}`,
    borderRadius: '9px',
    backgroundColor: palette.background.paper,
    boxShadow: custom.surface.shadowSoft,
    animation: 'popIn 160ms ease-out',
    '@keyframes popIn': { from: { opacity: 0, transform: 'scale(0.85)' } },
  };
}
