/*
 * Shows one image in a modal layer over the window, where it can be zoomed, moved and dismissed.
 * The exported component mounts a viewer as long as there is a source, and the viewer takes its
 * zoom, offset and drag state from `useImageView` and hands them to the image style, the cursor
 * and the toolbar. Closing takes two steps: a click on the backdrop, Escape or the toolbar sets
 * `open` to false, and the owner hears of it through `onClose` after the fade has ended.
 */
import Box from '@mui/material/Box';
import Fade from '@mui/material/Fade';
import Modal from '@mui/material/Modal';
import type { CSSObject } from '@mui/material/styles';
import { type MouseEvent, useState } from 'react';
import { GLASS_BLUR } from '../../theme/glass';
import { LAYERS } from '../../theme/layers';
import { keepEvents } from '../../utils/dom/keepEvents';
import { type ImageView, readLargestZoom, WHOLE_IMAGE, zoomTo } from './imageView';
import { LightboxToolbar } from './LightboxToolbar';
import { useImageView } from './useImageView';

interface ImageLightboxProps {
  readonly src: string | null | undefined;
  readonly alt?: string;
  /** Called when the viewer has faded out: the owner then clears `src`. */
  readonly onClose: () => void;
}

const FADE_MS = 160;

/** One image over the whole window. */
export function ImageLightbox({ src, alt = '预览', onClose }: ImageLightboxProps) {
  // The key makes a different source a new viewer, so `open`, zoom and offset start afresh. An
  // empty string counts as no source, like null.
  return src ? <Viewer key={src} src={src} alt={alt} onClose={onClose} /> : null;
}

interface ViewerProps {
  readonly src: string;
  readonly alt: string;
  readonly onClose: () => void;
}

function Viewer({ src, alt, onClose }: ViewerProps) {
  const [open, setOpen] = useState(true);
  // State and not a ref: the element exists only after the modal has drawn its content, and the
  // render that follows lets `useImageView` attach its touch listeners to it.
  const [viewer, setViewer] = useState<HTMLElement | null>(null);
  const { view, change, isClickSuppressed, startDrag, drag, endDrag } = useImageView(viewer);
  // Keeps `most`, which belongs to the loaded image: a reset causes no new load event that could
  // measure it again.
  const reset = () => change(({ most }) => ({ ...WHOLE_IMAGE, most }));
  const close = () => setOpen(false);

  const clickImage = (event: MouseEvent) => {
    // Otherwise the click would bubble to the box around the image, whose handler closes the
    // viewer.
    event.stopPropagation();
    if (!isClickSuppressed() && view.zoom <= 1) change((current) => zoomTo(current, 2));
  };

  return (
    <Modal
      {...keepEvents}
      open={open}
      onClose={close}
      closeAfterTransition
      hideBackdrop
      sx={{ zIndex: LAYERS.lightbox, WebkitAppRegion: 'no-drag' }}
    >
      <Fade
        in={open}
        timeout={FADE_MS}
        onExited={() => {
          reset();
          onClose();
        }}
      >
        <Box
          ref={setViewer}
          role="dialog"
          aria-label={alt}
          onClick={() => !isClickSuppressed() && close()}
          onMouseMove={drag}
          onMouseUp={endDrag}
          onMouseLeave={endDrag}
          sx={BACKDROP_SX}
          style={{ cursor: view.zoom > 1 ? grabCursor(view) : 'default' }}
        >
          <Box
            component="img"
            src={src}
            alt={alt}
            draggable={false}
            onLoad={({ currentTarget }) => {
              // `offsetWidth` is the layout width and ignores the transform, so a zoom already
              // made doesn't distort the result. An image 4000 pixels wide and laid out at 800 may
              // grow to 5; one of 1000 pixels gives 1.25, which is raised to 3.
              const most = readLargestZoom(currentTarget);
              change((current) => ({ ...current, most }));
            }}
            onClick={clickImage}
            onDoubleClick={() => view.zoom > 1 && reset()}
            onMouseDown={startDrag}
            sx={IMAGE_SX}
            style={imageStyle(view)}
          />
          <LightboxToolbar
            zoom={view.zoom}
            onZoomBy={(step) => change((current) => zoomTo(current, current.zoom + step))}
            onReset={reset}
            onClose={close}
          />
          {view.zoom > 1 && <Box sx={HINT_SX}>拖动查看 · 滚轮/双指缩放 · 点击背景关闭</Box>}
        </Box>
      </Fade>
    </Modal>
  );
}

function grabCursor({ dragging }: ImageView): string {
  return dragging ? 'grabbing' : 'grab';
}

/**
 * With zoom 2 and an offset of 100, the translation is 50px, which the scale doubles to 100 on
 * screen. The transition is off during a drag, or the image would trail behind the pointer.
 */
function imageStyle(view: ImageView) {
  const { zoom, offset, dragging } = view;
  return {
    cursor: zoom > 1 ? grabCursor(view) : 'zoom-in',
    // Shifted before it is scaled: divided by the zoom, the shift on screen is the offset.
    transform: `scale(${zoom}) translate(${offset.x / zoom}px, ${offset.y / zoom}px)`,
    transition: dragging ? 'none' : 'transform 0.2s ease',
  };
}

const BACKDROP_SX: CSSObject = {
  position: 'absolute',
  inset: 0,
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'center',
  overflow: 'hidden',
  outline: 'none',
  backgroundColor: 'rgba(16,16,18,0.78)',
  backdropFilter: GLASS_BLUR.scrim,
  touchAction: 'none',
};

const IMAGE_SX: CSSObject = {
  maxWidth: '95%',
  maxHeight: '90%',
  objectFit: 'contain',
  borderRadius: '8px',
  boxShadow: '0 16px 48px rgba(0,0,0,0.36)',
  // Behind a drawing without a ground: black lines were lost on the backdrop.
  backgroundColor: 'background.paper',
  userSelect: 'none',
  touchAction: 'none',
};

const HINT_SX: CSSObject = {
  position: 'absolute',
  bottom: '20px',
  left: '50%',
  transform: 'translateX(-50%)',
  padding: '5px 12px',
  borderRadius: '999px',
  fontSize: '12px',
  color: 'rgba(255,255,255,0.85)',
  backgroundColor: 'rgba(24,24,27,0.6)',
  pointerEvents: 'none',
  whiteSpace: 'nowrap',
};
