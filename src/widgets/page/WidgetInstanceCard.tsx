/*
 * Draws one instance as a card with its name and the places where it is used. A click on the face
 * opens it. A right click on the card and the button at its edge both call `onMenu`, the first
 * with the pointer's position and the second with the button as anchor, so the parent can show the
 * same menu for both.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import Typography from '@mui/material/Typography';
import { inOneLine } from '../../../common/cutText';
import type { InstanceSummary } from '../../../common/types/widgets/widgetSummary';
import { MoreIcon } from '../../icons/listIcons';
import { isInstanceOnHome, useHomeStore } from '../../store/home/useHomeStore';
import { CompactIconButton } from '../../ui/CompactIconButton';
import type { ContextMenuAnchor } from '../../ui/menus/AnchoredMenu';
import { pluginCardSx } from '../../ui/styles/cards';

interface WidgetInstanceCardProps {
  readonly instance: InstanceSummary;
  readonly onOpen: () => void;
  readonly onMenu: (anchor: ContextMenuAnchor) => void;
}

export function WidgetInstanceCard({
  instance: { id, notes, ...instance },
  onOpen,
  onMenu,
}: WidgetInstanceCardProps) {
  // One string serves as visible name, tooltip and button label, so the three agree.
  const name = inOneLine(instance.name);
  // Selects the answer for this id and not the whole home state, so other changes there need not
  // redraw the card.
  const isOnHome = useHomeStore((state) => isInstanceOnHome(state, id));
  // Two notes and a place on the home page give `2 篇笔记 · 首页`. With neither, the string is empty
  // and the caption is left out.
  const places = [notes.length > 0 && `${notes.length} 篇笔记`, isOnHome && '首页']
    .filter(Boolean)
    .join(' · ');
  return (
    <Box
      onContextMenu={(event) => {
        // Keeps the browser's own menu from opening as well.
        event.preventDefault();
        onMenu({ x: event.clientX, y: event.clientY });
      }}
      sx={[pluginCardSx(), { position: 'relative' }]}
    >
      <ButtonBase onClick={onOpen} sx={faceSx}>
        <Typography component="span" noWrap title={name} sx={{ fontSize: '14px', fontWeight: 650 }}>
          {name}
        </Typography>
        {places && (
          <Typography component="span" variant="caption" color="textSecondary" noWrap>
            {places}
          </Typography>
        )}
      </ButtonBase>
      <CompactIconButton
        aria-label={`「${name}」的更多操作`}
        aria-haspopup="menu"
        onClick={({ currentTarget }) => onMenu({ el: currentTarget })}
        sx={{ position: 'absolute', top: 'calc(50% - 13px)', right: '12px' }}
      >
        <MoreIcon />
      </CompactIconButton>
    </Box>
  );
}

/**
 * The 48px on the right keep long names clear of the menu button, which lies over the face. That
 * button is a sibling and not a child, since buttons must not be nested in HTML.
 */
const faceSx = {
  flexDirection: 'column',
  alignItems: 'stretch',
  gap: '2px',
  width: '100%',
  height: '72px',
  padding: '0 48px 0 18px',
  borderRadius: 'inherit',
  textAlign: 'left',
  '&.Mui-focusVisible': { outlineOffset: '-2px' },
} as const;
