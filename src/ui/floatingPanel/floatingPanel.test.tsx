/*
 * Drives FloatingPanel and useDraggablePanel together through a small panel with a handle, and
 * checks where it ends up in the window and what is kept in localStorage. Frames, the window's
 * size and measured boxes are faked before each test, so a test runs frames by hand and reads
 * places from the panel's inline style. The last test renders FloatingPanel alone, to check
 * presses outside and the closing fade.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { useRef, useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { renderInPage } from '../../theme/renderInPage';
import { CompactIconButton } from '../CompactIconButton';
import { FloatingPanel, type FloatingPanelProps } from './FloatingPanel';
import type { PanelPosition } from './panelPosition';
import { useDraggablePanel } from './useDraggablePanel';

const KEY = 'panel.position';
/**
 * With the default margin of 12 in a window of 1000 by 800, x can run from 12 to 1000 - 300 - 12 =
 * 688, and y from 12 to 588.
 */
const SIZE = { width: 300, height: 200 };
let frames: FrameRequestCallback[] = [];

beforeEach(() => {
  localStorage.clear();
  resizeWindow(1000, 800);
  frames = [];
  // `push` answers the new length, at least 1, so the drag holds a handle that isn't null and asks
  // for no second frame while one waits.
  vi.stubGlobal('requestAnimationFrame', (frame: FrameRequestCallback) => frames.push(frame));
  vi.stubGlobal('cancelAnimationFrame', () => {
    frames = [];
  });
  // jsdom lays nothing out: the panel is where its style says.
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockImplementation(function (this: HTMLElement) {
    // Until the panel is placed its left and top come out as NaN, but clamping takes just the
    // width and height from here.
    return new DOMRect(
      Number.parseFloat(this.style.left),
      Number.parseFloat(this.style.top),
      SIZE.width,
      SIZE.height,
    );
  });
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

function resizeWindow(width: number, height: number) {
  Object.assign(window, { innerWidth: width, innerHeight: height });
}

function renderPanel({
  fallback = { x: 100, y: 100 },
  persistKey,
}: {
  fallback?: PanelPosition;
  persistKey?: string;
}) {
  const onDraw = vi.fn();
  function Content() {
    onDraw();
    return null;
  }
  function Panel() {
    const panelRef = useRef<HTMLDivElement>(null);
    const [position, setPosition] = useState<PanelPosition | null>(null);
    const drag = useDraggablePanel({ panelRef, position, setPosition, persistKey });
    return (
      <FloatingPanel ref={panelRef} position={position} ariaLabel="panel">
        <button type="button" onClick={() => setPosition(drag.restorePosition(fallback))}>
          place
        </button>
        {/* biome-ignore lint/a11y/noStaticElementInteractions: a handle that only a mouse can use */}
        <div onMouseDown={drag.handleDragStart}>
          handle
          <CompactIconButton title="close" />
        </div>
        <Content />
      </FloatingPanel>
    );
  }
  renderInPage(<Panel />);
  fireEvent.click(screen.getByText('place'));
  return { panel: screen.getByRole('dialog', { name: 'panel' }), handle: screen.getByText('handle'), onDraw };
}

const placeOf = ({ style }: HTMLElement) => [style.left, style.top];
const stored = () => JSON.parse(localStorage.getItem(KEY) ?? 'null');

it('follows the mouse with one write for each frame, and without drawing anything', () => {
  const { panel, handle, onDraw } = renderPanel({ persistKey: KEY });
  fireEvent.mouseDown(handle, { button: 0, clientX: 110, clientY: 120 });
  // The press itself sets state and draws the content, which isn't to count.
  onDraw.mockClear();
  // The grip is 110 - 100 = 10 across and 120 - 100 = 20 down, so the last move leads to 210 - 10
  // = 200 and 140 - 20 = 120.
  for (const clientX of [120, 150, 210]) fireEvent.mouseMove(window, { clientX, clientY: 140 });
  expect(placeOf(panel)).toEqual(['100px', '100px']);
  expect(frames).toHaveLength(1);
  for (const frame of frames.splice(0)) frame(0);
  expect(placeOf(panel)).toEqual(['200px', '120px']);

  fireEvent.mouseMove(window, { clientX: 5000, clientY: 140 });
  expect(onDraw).not.toHaveBeenCalled();
  expect(stored()).toBeNull();
  // The release drops the waiting frame and writes the last place itself, so no frame has to run
  // here.
  fireEvent.mouseUp(window);
  expect(placeOf(panel)).toEqual(['688px', '120px']); // the margin stays free
  expect(stored()).toEqual({ x: 688, y: 120 });

  fireEvent.mouseMove(window, { clientX: 300, clientY: 300 });
  expect(frames).toHaveLength(0);
});

it('is not dragged by other buttons, nor by a press on a button that lies on the handle', () => {
  const { panel, handle } = renderPanel({});
  fireEvent.mouseDown(handle, { button: 2, clientX: 110, clientY: 110 });
  fireEvent.mouseDown(screen.getByRole('button', { name: 'close' }), {
    button: 0,
    clientX: 110,
    clientY: 110,
  });
  fireEvent.mouseMove(window, { clientX: 400, clientY: 400 });
  fireEvent.mouseUp(window);
  expect(placeOf(panel)).toEqual(['100px', '100px']);
  expect(localStorage).toHaveLength(0);
});

it.each([
  ['stays there when it grows', {}, '388px'],
  ['goes back to where the user has put it', { persistKey: KEY }, '600px'],
])('comes inside when the window shrinks, and %s', (_, options, left) => {
  if ('persistKey' in options) localStorage.setItem(KEY, '{"x":600,"y":500}');
  const { panel } = renderPanel({ fallback: { x: 600, y: 500 }, ...options });
  const resize = (width: number, height: number) =>
    act(() => {
      // The new size has to stand before the event, because the panel is clamped to the size found
      // then.
      resizeWindow(width, height);
      window.dispatchEvent(new Event('resize'));
    });
  // Across, 700 - 300 - 12 = 388 is the limit. Down, 150 - 200 leaves less than nothing, so the
  // panel is held at the margin of 12.
  resize(700, 150);
  expect(placeOf(panel)).toEqual(['388px', '12px']);
  resize(1000, 800);
  expect(placeOf(panel)[0]).toBe(left);
});

it.each([
  ['{"x":50,"y":60}', '50px'],
  ['{"x":9000,"y":60}', '688px'],
  ['{"x":50}', '100px'],
  ['{"x":"50","y":null}', '100px'],
  ['not JSON', '100px'],
])('opens where %s says, if it can', (text, left) => {
  // A stored place counts when both x and y are finite numbers; otherwise the fallback is taken
  // whole, here with 100.
  localStorage.setItem(KEY, text);
  expect(placeOf(renderPanel({ persistKey: KEY }).panel)[0]).toBe(left);
});

it('tells of presses outside while it is open, and leaves nothing behind once it is closed', async () => {
  vi.unstubAllGlobals();
  const onClickAway = vi.fn();
  const panel = (props: FloatingPanelProps) => (
    <>
      <p>page</p>
      <FloatingPanel ariaLabel="panel" onClickAway={onClickAway} {...props}>
        inside
      </FloatingPanel>
    </>
  );
  const { rerender } = renderInPage(panel({}));
  await new Promise((resolve) => setTimeout(resolve)); // the press that opens it doesn't count
  fireEvent.mouseDown(screen.getByText('inside'));
  expect(onClickAway).not.toHaveBeenCalled();
  fireEvent.mouseDown(screen.getByText('page'));
  expect(onClickAway).toHaveBeenCalledOnce();

  rerender(panel({ clickAwayDisabled: true }));
  fireEvent.mouseDown(screen.getByText('page'));
  // `clickAwayDisabled` is off again here, so while the panel still fades out, being closed is
  // what keeps the press from being told.
  rerender(panel({ open: false }));
  fireEvent.mouseDown(screen.getByText('page'));
  expect(onClickAway).toHaveBeenCalledOnce();
  await waitFor(() => expect(screen.queryByText('inside')).toBeNull());
});
