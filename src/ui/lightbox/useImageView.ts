/*
 * Keeps the zoom, offset and drag state of one image and changes them on wheel, trackpad, mouse
 * and touch input. Every input goes through `change`, which applies a function to the newest view
 * and then has React draw the result. Wheel and trackpad events are caught at the window and
 * touches at the viewer element, while the mouse handlers are returned for the caller to attach.
 * Movements also open a short span in which the caller should ignore clicks, to be asked for
 * through `isClickSuppressed`.
 */
import { type MouseEvent, useCallback, useEffect, useRef, useState } from 'react';
import {
  difference,
  type ImageView,
  type Point,
  pointOf,
  sum,
  touchCenter,
  touchDistance,
  WHOLE_IMAGE,
  zoomTo,
} from './imageView';

/**
 * Both kinds hold the values from the start of the gesture. Each move is worked out from these and
 * not from the move before, so the rounding of the zoom doesn't add up.
 */
type Gesture =
  | { readonly kind: 'pan'; readonly start: Point; readonly offset: Point; moved: boolean }
  | {
      readonly kind: 'pinch';
      readonly distance: number;
      readonly zoom: number;
      readonly center: Point;
      readonly offset: Point;
    };

/**
 * Milliseconds for which clicks are ignored, counted from the latest event of the movement.
 */
const SUPPRESS_MS = { wheel: 120, touch: 120, trackpad: 200 };
/**
 * Pixels on either axis that a finger may stray and still tap: a shift of 4 is a tap, 5 is a
 * movement.
 */
const TOUCH_SLOP = 4;

interface ImageViewControls {
  readonly view: ImageView;
  readonly change: (next: (view: ImageView) => ImageView) => void;
  /** Whether a click now only ends a movement and means nothing by itself. */
  readonly isClickSuppressed: () => boolean;
  readonly startDrag: (event: MouseEvent) => void;
  readonly drag: (event: MouseEvent) => void;
  readonly endDrag: () => void;
}

/** Zooms and moves the image by wheel, trackpad, mouse and touch, while the viewer is there. */
export function useImageView(viewer: HTMLElement | null): ImageViewControls {
  const [view, setView] = useState(WHOLE_IMAGE);
  // Events come faster than the page draws, and each starts from what the last one made.
  const latest = useRef(view);
  // The ref is written before the state, so two steps of 0.25 within one render take the zoom from
  // 1 to 1.5 and not to 1.25. The function keeps its identity, which spares the effects below from
  // attaching their listeners anew on each render.
  const change = useCallback((next: (view: ImageView) => ImageView) => {
    latest.current = next(latest.current);
    setView(latest.current);
  }, []);

  const { isClickSuppressed, suppressClicks } = useClickSuppression();
  useWheelZoom(change, suppressClicks);
  useTrackpadZoom(latest, change, suppressClicks);
  useTouches(viewer, latest, change, suppressClicks);

  const origin = useRef<{ readonly point: Point; moved: boolean } | null>(null);
  const startDrag = (event: MouseEvent) => {
    if (latest.current.zoom <= 1 || event.button !== 0) return;
    event.preventDefault();
    // Stores the pointer position less the offset, so that `drag` needs a single subtraction: a
    // press at 300 with offset 40 stores 260, and a pointer at 350 then gives offset 90.
    origin.current = { point: difference(pointOf(event), latest.current.offset), moved: false };
    change((current) => ({ ...current, dragging: true }));
  };
  const drag = (event: MouseEvent) => {
    // Zooming out to 1 or less in the middle of a drag clears `dragging`, and later moves must not
    // shift the centred image.
    if (!origin.current || !latest.current.dragging) return;
    origin.current.moved = true;
    const offset = difference(pointOf(event), origin.current.point);
    change((current) => ({ ...current, offset }));
  };
  const endDrag = () => {
    // The release of a moved image may fall on the backdrop, where a click would close the viewer.
    if (origin.current?.moved) suppressClicks(SUPPRESS_MS.touch);
    origin.current = null;
    // Also reached when the mouse merely leaves the viewer. The check avoids a render when nothing
    // was being dragged.
    if (latest.current.dragging) change((current) => ({ ...current, dragging: false }));
  };

  return { view, change, isClickSuppressed, startDrag, drag, endDrag };
}

type Change = ImageViewControls['change'];
type Suppress = (milliseconds: number) => void;
type Latest = { readonly current: ImageView };

/**
 * The pending timer is itself the flag. It lives in a ref, so starting or ending the span draws
 * nothing, and a handler made in an earlier render still reads the present state.
 */
function useClickSuppression() {
  const timer = useRef<ReturnType<typeof setTimeout> | null>(null);
  const stop = useCallback(() => {
    if (timer.current !== null) clearTimeout(timer.current);
    timer.current = null;
  }, []);
  const suppressClicks = useCallback<Suppress>(
    (milliseconds) => {
      // Restarts the span, so a run of events keeps clicks ignored until the last one has aged.
      stop();
      timer.current = setTimeout(stop, milliseconds);
    },
    [stop],
  );
  const isClickSuppressed = useCallback(() => timer.current !== null, []);
  useEffect(() => stop, [stop]);
  return { isClickSuppressed, suppressClicks };
}

function useWheelZoom(change: Change, suppressClicks: Suppress): void {
  useEffect(() => {
    const zoom = (event: WheelEvent) => {
      event.preventDefault();
      event.stopPropagation();
      // The exponential makes equal steps up and down cancel out, apart from rounding. With the
      // plain factor, a `deltaY` of -100 gives exp(0.18), so zoom 1 becomes 1.2; a `deltaY` of 100
      // gives 0.84.
      const exponent = -event.deltaY * wheelFactor(event);
      change((view) => zoomTo(view, view.zoom * Math.exp(exponent)));
      suppressClicks(SUPPRESS_MS.wheel);
    };
    // Browsers may treat wheel listeners on the window as passive, and `preventDefault` would then
    // have no effect and the page would scroll or zoom.
    window.addEventListener('wheel', zoom, { capture: true, passive: false });
    return () => window.removeEventListener('wheel', zoom, { capture: true });
  }, [change, suppressClicks]);
}

/** A pinch on a trackpad arrives as a wheel with Ctrl held, in much smaller steps than a real wheel. */
function wheelFactor({ ctrlKey, metaKey, deltaY }: WheelEvent): number {
  if (!ctrlKey && !metaKey) return 0.0018;
  // With Ctrl or Cmd held, a step above 50 is taken for a real wheel: 100 gives an exponent of
  // 0.2, while a pinch step of 5 gives 0.05.
  return Math.abs(deltaY) > 50 ? 0.002 : 0.01;
}

/** Some browsers tell of trackpad gestures by events of their own. */
function useTrackpadZoom(latest: Latest, change: Change, suppressClicks: Suppress): void {
  useEffect(() => {
    // The scale of these events is relative to the start of the gesture, so the zoom at the start
    // is the base: 1.5 with scale 1.2 gives 1.8.
    let startZoom = latest.current.zoom;
    const take = (event: Event) => {
      event.preventDefault();
      event.stopPropagation();
      suppressClicks(SUPPRESS_MS.trackpad);
      if (event.type === 'gesturestart') startZoom = latest.current.zoom;
      if (event.type === 'gesturechange') change((view) => zoomTo(view, startZoom * scaleOf(event)));
    };
    const types = ['gesturestart', 'gesturechange', 'gestureend'];
    for (const type of types) window.addEventListener(type, take, { capture: true, passive: false });
    return () => {
      for (const type of types) window.removeEventListener(type, take, { capture: true });
    };
  }, [latest, change, suppressClicks]);
}

/**
 * A missing or zero scale counts as 1, which leaves the zoom at its starting value.
 */
function scaleOf(event: Event): number {
  return 'scale' in event && typeof event.scale === 'number' ? event.scale || 1 : 1;
}

function useTouches(
  viewer: HTMLElement | null,
  latest: Latest,
  change: Change,
  suppressClicks: Suppress,
): void {
  useEffect(() => {
    if (!viewer) return;
    let gesture: Gesture | null = null;

    const start = (event: TouchEvent) => {
      const { zoom, offset } = latest.current;
      const [finger] = event.touches;
      if (event.touches.length === 2) {
        event.preventDefault();
        const distance = touchDistance(event.touches);
        gesture = { kind: 'pinch', distance, zoom, offset, center: touchCenter(event.touches) };
        change((view) => ({ ...view, dragging: false }));
      } else if (event.touches.length === 1 && finger) {
        // Recorded at any zoom, but `move` shifts the image only above 1.
        gesture = { kind: 'pan', start: pointOf(finger), offset, moved: false };
        if (zoom > 1) change((view) => ({ ...view, dragging: true }));
      }
    };
    const move = (event: TouchEvent) => {
      const [finger] = event.touches;
      if (gesture?.kind === 'pinch' && event.touches.length === 2) {
        event.preventDefault();
        const { zoom, distance, offset, center } = gesture;
        const shift = difference(touchCenter(event.touches), center);
        // Fingers that start 100 apart and end 200 apart double the starting zoom, within its
        // limits. A starting distance of 0 would divide by zero, so the ratio stays 1.
        const ratio = distance > 0 ? touchDistance(event.touches) / distance : 1;
        change((view) => zoomTo(view, zoom * ratio, sum(offset, shift)));
      } else if (gesture?.kind === 'pan' && finger && latest.current.zoom > 1) {
        event.preventDefault();
        const shift = difference(pointOf(finger), gesture.start);
        if (Math.max(Math.abs(shift.x), Math.abs(shift.y)) > TOUCH_SLOP) gesture.moved = true;
        const offset = sum(gesture.offset, shift);
        change((view) => ({ ...view, offset }));
      }
    };
    const end = () => {
      // Lifting one finger of a pinch ends the whole gesture; the other finger moves nothing until
      // a new touch starts.
      if (gesture?.kind === 'pinch' || gesture?.moved) suppressClicks(SUPPRESS_MS.touch);
      gesture = null;
      change((view) => ({ ...view, dragging: false }));
    };

    // Not through React, whose touch listeners may not cancel the browser's own zoom.
    const stop = new AbortController();
    const { signal } = stop;
    viewer.addEventListener('touchstart', start, { passive: false, signal });
    viewer.addEventListener('touchmove', move, { passive: false, signal });
    viewer.addEventListener('touchend', end, { signal });
    viewer.addEventListener('touchcancel', end, { signal });
    return () => stop.abort();
  }, [viewer, latest, change, suppressClicks]);
}
