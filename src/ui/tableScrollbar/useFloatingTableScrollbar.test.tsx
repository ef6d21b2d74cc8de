/*
 * Checks `placeBar` on its own with plain numbers, then the hook in a rendered page. Both halves
 * share `WINDOW` and `TABLE`: the second stubs the element sizes with them, so that
 * `.tableWrapper` measures as a table that needs a bar. The bar appears only after an animation
 * frame, which is why the hook's test waits before it looks for one.
 */
import { act, cleanup, render } from '@testing-library/react';
import { useRef } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { placeBar } from './barPlace';
import { useFloatingTableScrollbar } from './useFloatingTableScrollbar';

const WINDOW = { width: 1000, height: 600 };
/**
 * The overflow is 1000 - 400 = 600, so a bar 400 wide needs content of 400 + 600 = 1000.
 */
const TABLE = { left: 100, top: 50, bottom: 900, width: 400, clientWidth: 400, scrollWidth: 1000 };

// The null cases sit right at the limits: a bottom of 600 is not below 600, a top of 576 is not
// above 600 - 24, and a scroll width of 401 overflows by just 1.
it.each([
  ['its own scrollbar lies below the window', {}, { left: 100, width: 400, contentWidth: 1000 }],
  ['it reaches out of the window', { left: -50, width: 1200 }, { left: 0, width: 1000, contentWidth: 1600 }],
  ['its own scrollbar is in sight', { bottom: 600 }, null],
  ['its top only just shows', { top: 576 }, null],
  ['it fits', { scrollWidth: 401 }, null],
  ['it has been scrolled away', { top: -900, bottom: -50 }, null],
])('places a bar for a table when %s', (_case, table, place) => {
  expect(placeBar({ ...TABLE, ...table }, WINDOW)).toEqual(place);
});

beforeEach(() => {
  Object.assign(window, { innerWidth: WINDOW.width, innerHeight: WINDOW.height });
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      disconnect() {}
    },
  );
  // A timer stands in for the frame, so the wait of 5 ms below is enough for the first update.
  vi.stubGlobal('requestAnimationFrame', (frame: FrameRequestCallback) => setTimeout(frame));
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockImplementation(
    () => new DOMRect(TABLE.left, TABLE.top, TABLE.width, TABLE.bottom - TABLE.top),
  );
  vi.spyOn(HTMLElement.prototype, 'clientWidth', 'get').mockReturnValue(TABLE.clientWidth);
  vi.spyOn(HTMLElement.prototype, 'scrollWidth', 'get').mockReturnValue(TABLE.scrollWidth);
});
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

const HOST = '[data-floating-table-scrollbar-host]';

function View() {
  const container = useRef<HTMLDivElement>(null);
  useFloatingTableScrollbar(container);
  return (
    <div ref={container}>
      <div className="tableWrapper" />
    </div>
  );
}

it('moves table and bar together, without answering its own scrolling', async () => {
  const { unmount } = render(<View />);
  await act(() => new Promise((resolve) => setTimeout(resolve, 5)));
  const table = document.querySelector<HTMLElement>('.tableWrapper');
  const bar = document.querySelector<HTMLElement>(`${HOST} > div`);
  if (!table || !bar) throw new Error('no bar');

  bar.scrollLeft = 100;
  bar.dispatchEvent(new Event('scroll'));
  expect(table.scrollLeft).toBe(100);
  // While the bar is dragged on, the table's event for the last step is still to come.
  bar.scrollLeft = 130;
  // The table still stands at 100 here. Were this event copied over, the bar would jump back from
  // 130 to 100 under the pointer.
  table.dispatchEvent(new Event('scroll'));
  expect(bar.scrollLeft).toBe(130);
  bar.dispatchEvent(new Event('scroll'));
  expect(table.scrollLeft).toBe(130);
  // The table's event for 130 is delivered before the table is scrolled by itself, so the move to
  // 40 is a new one and has to reach the bar.
  table.dispatchEvent(new Event('scroll'));

  table.scrollLeft = 40;
  table.dispatchEvent(new Event('scroll'));
  expect(bar.scrollLeft).toBe(40);

  unmount();
  // The host hangs on the body, outside React's tree, so only the hook's own cleanup can remove
  // it.
  expect(document.querySelector(HOST)).toBeNull();
});
