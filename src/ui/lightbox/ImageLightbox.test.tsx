/*
 * Drives the image viewer by mouse, wheel, touch and keyboard, and reads the result from the zoom
 * label, the image's transform and the calls of `onClose`. The clock is faked, so a test moves it
 * on by itself to see the viewer close. Each test that needs the viewer opens its own through
 * `openImage`.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { renderInPage } from '../../theme/renderInPage';
import { ImageLightbox } from './ImageLightbox';
import { clampZoom } from './imageView';

beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] }));
afterEach(() => vi.useRealTimers());

// The zoom stays between 0.5 and 3 and keeps two decimals, with a half rounded up: 1.125 becomes
// 1.13.
it.each([
  [0.3, 0.5],
  [3.456, 3],
  [1.234, 1.23],
  [1.125, 1.13],
])('keeps the zoom %d as %d', (zoom, kept) => {
  expect(clampZoom(zoom)).toBe(kept);
});

it('shows a long screenshot in its own size', () => {
  const { image, backdrop } = openImage();
  // The test's document has no layout, so the sizes are set by hand. 1000 real pixels shown in 100
  // allow a zoom of 10, beyond the usual 3.
  Object.defineProperties(image, { naturalWidth: { value: 1000 }, offsetWidth: { value: 100 } });
  fireEvent.load(image);
  for (let step = 0; step < 40; step++) wheel({ ctrlKey: true, deltaY: -100 });
  expect([backdrop.isConnected, zoomShown()]).toEqual([true, '1000%']);
});

function openImage() {
  const onClose = vi.fn();
  const onOpenerClick = vi.fn();
  renderInPage(
    // biome-ignore lint/a11y: stands for a text whose images open when they are clicked
    <div onClick={onOpenerClick}>
      <ImageLightbox src="a.png" onClose={onClose} />
    </div>,
  );
  const image = screen.getByRole('img', { name: '预览' });
  const backdrop = screen.getByRole('dialog');
  /** Whether the viewer went away, which takes a moment. */
  const isClosed = () => {
    act(() => void vi.advanceTimersByTime(400));
    // Exactly one call counts: a viewer that reported its closing twice would fail here as well.
    return onClose.mock.calls.length === 1;
  };
  return { image, backdrop, isClosed, onOpenerClick };
}

const zoomShown = () => screen.getByTitle('点击重置').textContent;
/**
 * Answers false when the viewer has prevented the default. Without `cancelable` that couldn't
 * happen, and the answer would be true each time.
 */
const wheel = (init: WheelEventInit) =>
  fireEvent(window, new WheelEvent('wheel', { cancelable: true, ...init }));

it('zooms in by a click and back by a double click', () => {
  const { image } = openImage();
  fireEvent.click(image);
  expect(zoomShown()).toBe('200%');
  fireEvent.click(image);
  fireEvent.doubleClick(image);
  expect(zoomShown()).toBe('100%');
});

// Browsers report a pinch on a trackpad as a wheel with `ctrlKey`. There a delta of 10 adds 11
// points but one of 100 only 22, so the zoom doesn't grow in proportion. The deltas of 9000 run
// into both bounds.
it.each([
  [{ deltaY: -100 }, '120%'],
  [{ deltaY: -100, ctrlKey: true }, '122%'],
  [{ deltaY: -10, ctrlKey: true }, '111%'],
  [{ deltaY: -9000 }, '300%'],
  [{ deltaY: 9000 }, '50%'],
])('zooms by the wheel %j to %s, and takes it from the page', (init, zoom) => {
  openImage();
  expect(wheel(init)).toBe(false);
  expect(zoomShown()).toBe(zoom);
});

it('closes by a click on the backdrop, unless that click ends a movement', () => {
  const { backdrop, isClosed, onOpenerClick } = openImage();
  wheel({ deltaY: -10 });
  fireEvent.click(backdrop);
  expect(isClosed()).toBe(false);
  // `isClosed` has moved the clock on by 400 ms, so this click no longer belongs to the turn of
  // the wheel.
  fireEvent.click(backdrop);
  expect(isClosed()).toBe(true);
  expect(onOpenerClick).not.toHaveBeenCalled();
});

it('moves a zoomed image, and does not close when it is let go over the backdrop', () => {
  const { image, backdrop, isClosed } = openImage();
  fireEvent.click(image);
  fireEvent.mouseDown(image, { clientX: 100, clientY: 100 });
  // The shift is scaled along with the image, so 40 pixels need a translation of 40 / 2 = 20. The
  // move is heard over the backdrop, too.
  fireEvent.mouseMove(backdrop, { clientX: 140, clientY: 80 });
  expect(image.style.transform).toBe('scale(2) translate(20px, -10px)'); // 40 and -20 pixels on the screen
  fireEvent.mouseUp(backdrop);
  fireEvent.click(backdrop);
  expect(isClosed()).toBe(false);

  // Zoomed out to the lower bound, the image also loses its shift.
  wheel({ deltaY: 9000 });
  expect(image.style.transform).toBe('scale(0.5) translate(0px, 0px)');
});

it('follows two fingers', () => {
  const { image, backdrop, isClosed } = openImage();
  const touch = (type: string, ...points: readonly [number, number][]) => {
    const event = new Event(type, { bubbles: true, cancelable: true });
    const touches = points.map(([clientX, clientY]) => ({ clientX, clientY }));
    fireEvent(backdrop, Object.assign(event, { touches }));
    return event.defaultPrevented;
  };
  expect(touch('touchstart', [100, 100], [200, 100])).toBe(true);
  // The distance grows from 100 to 200, so the zoom doubles. The middle goes from (150, 100) to
  // (190, 110), and 40 and 10 pixels at zoom 2 are 20 and 5.
  expect(touch('touchmove', [90, 110], [290, 110])).toBe(true);
  expect(image.style.transform).toBe('scale(2) translate(20px, 5px)');
  touch('touchend');
  fireEvent.click(backdrop);
  expect(isClosed()).toBe(false);

  // One finger moves the image on from where the two left it: 10 / 2 = 5 is added to 20.
  touch('touchstart', [0, 0]);
  touch('touchmove', [10, 0]);
  touch('touchend');
  expect(image.style.transform).toBe('scale(2) translate(25px, 5px)');
});

it('closes by Escape', () => {
  const { backdrop, isClosed } = openImage();
  fireEvent.keyDown(backdrop, { key: 'Escape' });
  expect(isClosed()).toBe(true);
});
