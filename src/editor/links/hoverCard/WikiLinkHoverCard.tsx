/*
 * Shows a floating card for the wiki link under the pointer. A LinkHover listens on the document
 * and hands each link to the state here, or null to close. The card in turn reports the pointer:
 * entering it cancels a pending closing, leaving it starts one.
 */
import Box from '@mui/material/Box';
import type { CSSObject, Theme } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import { useEffect, useState } from 'react';
import { createPortal } from 'react-dom';
import { ZezarNoteIcon } from '../../../icons/appIcons';
import { LAYERS } from '../../../theme/layers';
import { floatingPanelSurfaceSx } from '../../../ui/floatingPanel/floatingPanelSurfaceSx';
import { letThroughSx } from '../../../ui/styles/letThroughSx';
import { scrollbarSx } from '../../../ui/styles/scrollbars';
import { useFullScreenElement } from '../../../utils/dom/useFullScreenElement';
import { showNote } from '../showNote';
import { HoverCardBody } from './HoverCardBody';
import { type HoveredLink, LinkHover } from './LinkHover';
import { HOVER_CARD_MAX_HEIGHT, HOVER_CARD_WIDTH, placeHoverCard } from './placeHoverCard';

/** A look into the note of the wiki link on which the pointer rests, anywhere in the page. */
export function WikiLinkHoverCard() {
  const [hovered, setHovered] = useState<HoveredLink | null>(null);
  // Made once by the initialiser, because it holds the timer and the shown link between renders.
  const [hover] = useState(() => new LinkHover(setHovered));
  // What start returns becomes the cleanup, which removes the listeners and clears the timer.
  useEffect(() => hover.start(), [hover]);
  const fullScreenElement = useFullScreenElement();
  if (!hovered) return null;

  const { anchor, target, section, note } = hovered;
  const open = () => {
    // Without a note, as for a missing or trashed one, a click only closes the card.
    if (note) showNote(note.id);
    hover.close();
  };
  // While an element fills the screen, nothing outside it is drawn, so the card has to be put
  // inside that element. The key changes with the note, target or section, which mounts a new
  // card: its scroll position starts at the top and no state of the last body is kept.
  return createPortal(
    <Box
      key={`${note?.id} ${target} ${section}`}
      data-wiki-hover-card="true"
      role="tooltip"
      onMouseEnter={hover.cancel}
      onMouseLeave={hover.closeSoon}
      onClick={open}
      style={{ ...placeHoverCard(anchor, window), cursor: note ? 'pointer' : 'default' }}
      sx={cardSx}
    >
      <Box sx={headerSx}>
        <ZezarNoteIcon sx={{ fontSize: 16, color: 'text.secondary' }} />
        <Typography noWrap sx={{ fontSize: '13px', fontWeight: 600 }}>
          {note?.title || target}
        </Typography>
        {section && (
          <Typography noWrap variant="caption" color="textSecondary">
            {`#${section}`}
          </Typography>
        )}
      </Box>
      <Box sx={{ ...scrollbarSx, padding: '8px 12px 10px', overflowY: 'auto' }}>
        <HoverCardBody {...hovered} />
      </Box>
    </Box>,
    fullScreenElement ?? document.body,
  );
}

/**
 * The fixed position matches the anchor, whose rectangle is measured from the window. Width and
 * greatest height are the constants placeHoverCard reckons with, so they must change together with
 * it.
 */
function cardSx(theme: Theme): CSSObject {
  return {
    ...floatingPanelSurfaceSx(theme),
    position: 'fixed',
    zIndex: LAYERS.hoverCard,
    display: 'flex',
    flexDirection: 'column',
    width: HOVER_CARD_WIDTH,
    maxWidth: 'calc(100vw - 16px)',
    maxHeight: HOVER_CARD_MAX_HEIGHT,
    fontSize: '12.5px',
    lineHeight: 1.6,
    // It closes unless the pointer gets there in time.
    ...letThroughSx(200),
  };
}

/**
 * Without the ban on shrinking, a long body could squeeze the header below its 36px.
 */
const headerSx = {
  flexShrink: 0,
  display: 'flex',
  alignItems: 'center',
  gap: '6px',
  height: 36,
  paddingX: '12px',
  borderBottom: 1,
  borderColor: 'divider',
} as const;
