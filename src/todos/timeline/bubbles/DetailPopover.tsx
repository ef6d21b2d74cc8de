/*
 * Shows one timeline item in a floating box beside its bubble, with the open state and the draft
 * taken from the BubbleLayers store. While it is open, window listeners turn outside clicks and
 * Escape into closeDetail or dropDraft. Closing takes two steps: isDetailOpen turns false and the
 * box fades with its item still in it, and only then is detail cleared.
 */
import Box from '@mui/material/Box';
import Fade from '@mui/material/Fade';
import Popper, { type PopperProps } from '@mui/material/Popper';
import type { CSSObject, Theme } from '@mui/material/styles';
import { useEffect, useMemo } from 'react';
import { useStore } from 'zustand';
import { holdRows } from '../../../store/todos/ticks';
import { glassSx } from '../../../theme/glass';
import { isImeComposing } from '../../../utils/dom/isImeComposing';
import { useBubbleHost } from './BubbleHost';
import type { BubbleLayers, ItemAtBubble } from './BubbleLayers';
import { ItemDetails } from './ItemDetails';
import { detailPictureStyles, itemStyles } from './itemStyles';

const WIDTH = 520;

/** Beside its bubble, and not modal: the feed stays usable. */
export function DetailPopover({ detail }: { readonly detail: ItemAtBubble }) {
  const { layers } = useBubbleHost();
  const { isDetailOpen, draft } = useStore(layers.store);
  // Keyed by the anchor and not by detail, which is replaced whenever the feed updates the item;
  // the remembered place survives that.
  const corner = useMemo(() => lowerLeftCorner(detail.anchor), [detail.anchor]);
  useEffect(() => (isDetailOpen ? closeFromOutside(layers) : undefined), [isDetailOpen, layers]);
  useEffect(() => (isDetailOpen ? holdRows() : undefined), [isDetailOpen]);

  return (
    <Popper
      transition
      open={isDetailOpen}
      anchorEl={corner}
      placement="bottom-end"
      modifiers={STAY_IN_WINDOW}
      popperOptions={FIXED}
      role="dialog"
      aria-label={detail.item.title || '查看详情'}
      data-timeline-detail=""
      sx={{ zIndex: 'drawer' }}
    >
      {({ TransitionProps }) => (
        <Fade
          {...TransitionProps}
          timeout={{ enter: 140, exit: 160 }}
          onExited={() => {
            // This handler overrides the one spread in above, and Popper needs that call to
            // unmount its content after the fade.
            TransitionProps?.onExited();
            layers.set({ detail: null });
          }}
        >
          <Box sx={[surfaceSx, itemStyles, detailPictureStyles]}>
            <ItemDetails detail={detail} draft={draft} />
          </Box>
        </Fade>
      )}
    </Popper>
  );
}

/** A bubble that the filter has taken away leaves the popover where it was; one of an earlier visit, in the middle. */
function lowerLeftCorner(bubble: Element) {
  // The box's right edge goes to this x: in a window 1200 wide that is 860, so a box of 520 spans
  // 340 to 860, the middle.
  let place = new DOMRect((window.innerWidth + WIDTH) / 2, window.innerHeight / 4);
  return {
    contextElement: bubble,
    getBoundingClientRect: () => {
      const { left, bottom } = bubble.getBoundingClientRect();
      // An element outside the document measures as all zeros, so the last place measured while it
      // was connected is kept.
      if (bubble.isConnected) place = new DOMRect(left, bottom);
      return place;
    },
  };
}

/** A draft outlasts a click beside it, and is the first thing that Escape takes. */
function closeFromOutside(layers: BubbleLayers): () => void {
  const hasDraft = () => layers.store.getState().draft !== null;
  const isOwn = (target: EventTarget) =>
    target instanceof Element && target.matches('[data-timeline-bubble], [data-timeline-detail]');
  const onClick = (event: MouseEvent) => {
    // The path is fixed when the click is dispatched, so it still names a bubble or popover part
    // that an earlier handler has removed.
    if (!hasDraft() && !event.composedPath().some(isOwn)) layers.closeDetail();
  };
  const onKey = (event: KeyboardEvent) => {
    // In the lightbox the key is the lightbox's.
    if (event.key !== 'Escape' || isImeComposing(event) || layers.store.getState().lightboxUrl) return;
    // Who writes elsewhere, or closes what lies over the feed, doesn't mean the words here.
    const isElsewhere =
      document.activeElement?.matches(':read-write, .MuiModal-root *') && !event.composedPath().some(isOwn);
    // Without a draft it makes no difference where the focus is.
    if (!hasDraft()) layers.closeDetail();
    else if (!isElsewhere) layers.dropDraft();
  };
  window.addEventListener('click', onClick);
  // Capturing on the window runs this before handlers further in, so it sees the layers as they
  // were before those react to the key.
  window.addEventListener('keydown', onKey, true);
  return () => {
    window.removeEventListener('click', onClick);
    window.removeEventListener('keydown', onKey, true);
  };
}

const FIXED: PopperProps['popperOptions'] = { strategy: 'fixed' };

/**
 * The box never flips to another side; it is shifted along both axes to stay 12px inside the
 * edges, even if that parts it from its corner.
 */
const STAY_IN_WINDOW: PopperProps['modifiers'] = [
  { name: 'flip', enabled: false },
  { name: 'preventOverflow', options: { altAxis: true, tether: false, padding: 12, altBoundary: false } },
];

function surfaceSx(theme: Theme): CSSObject {
  // The 24px taken off the width match that padding on both sides: a window of 400px gets a box of
  // 376px.
  return {
    ...glassSx(theme, 'popover', { radius: 'lg' }),
    borderColor: theme.palette.divider,
    display: 'flex',
    flexDirection: 'column',
    boxSizing: 'border-box',
    width: `min(${WIDTH}px, 100vw - 24px)`,
    maxHeight: 'min(560px, 74vh)',
  };
}
