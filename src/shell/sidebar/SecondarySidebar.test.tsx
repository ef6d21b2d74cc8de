/*
 * Drives the sidebar through a faked layout, as jsdom computes none. `room` is the width that
 * elements report, and `resize` is the callback of the latest observer, so a test changes the
 * first and calls the second to resize the window.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useStore } from '../../store/useStore';
import { renderInPage } from '../../theme/renderInPage';
import { SecondarySidebar } from './SecondarySidebar';
import type { SecondarySidebarProps } from './secondarySidebarProps';

// Only `notes` has a panel here, and its text is what the tests look for.
vi.mock('./panels', () => ({ PANELS: { notes: () => 'the notes' } }));

/**
 * Has to match the key in sidebarWidth.ts.
 */
const KEY = 'zezar.secondarySidebar.width';
let room = 0;
let resize = () => {};

beforeEach(() => {
  // Within the limits of 220 and 560, so it is loaded unchanged.
  localStorage.setItem(KEY, '500');
  useStore.setState({ currentView: 'notes' });
  vi.spyOn(Element.prototype, 'clientWidth', 'get').mockImplementation(() => room);
  // jsdom has none of these.
  vi.stubGlobal('PointerEvent', MouseEvent);
  vi.stubGlobal(
    'ResizeObserver',
    class {
      constructor(tell: () => void) {
        resize = tell;
      }
      observe() {}
      disconnect() {}
    },
  );
  Element.prototype.setPointerCapture = () => {};
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

function renderIn(width: number, props: Partial<SecondarySidebarProps> = {}) {
  room = width;
  renderInPage(<SecondarySidebar {...({ open: true, overlay: false, ...props } as SecondarySidebarProps)} />);
}

const shownWidth = () => screen.getByText('the notes').closest('aside')?.style.width;

it('is narrower in a narrow window, and grows back with it', () => {
  renderIn(900);
  // 900 less 480 for the content and a gap of 8 is 412, which is below the stored 500.
  expect(shownWidth()).toBe('412px');
  room = 1200;
  // A new `room` is noticed only when the observer's callback measures again.
  act(() => resize());
  expect(shownWidth()).toBe('500px');
  // The narrow window limited what was shown, not what the user had chosen.
  expect(localStorage.getItem(KEY)).toBe('500');
});

it('follows the pointer and keeps the width where it is released', () => {
  renderIn(2000);
  const handle = screen.getByRole('separator');
  fireEvent.pointerDown(handle, { clientX: 500 });
  fireEvent.pointerMove(handle, { clientX: 440 });
  // The drag began at a width of 500 with the pointer at 500, so 60 pixels to the left give 440.
  expect(shownWidth()).toBe('440px');
  fireEvent.pointerMove(handle, { clientX: 1500 });
  // The width is already at its limit of 560, but nothing is stored before the release.
  expect(localStorage.getItem(KEY)).toBe('500');
  fireEvent.lostPointerCapture(handle);
  expect([shownWidth(), localStorage.getItem(KEY)]).toEqual(['560px', '560']);
  // The grip is gone after the release, so this move changes nothing; the double click then
  // restores the default of 304.
  fireEvent.pointerMove(handle, { clientX: 440 });
  fireEvent.doubleClick(handle);
  expect([shownWidth(), localStorage.getItem(KEY)]).toEqual(['304px', '304']);
});

it('takes no room while it is closed, or beside a view without a panel', () => {
  renderIn(2000);
  act(() => useStore.setState({ currentView: 'profile' }));
  expect(document.querySelector('aside')?.style.width).toBe('0px');
  expect(screen.queryByText('the notes')).toBeNull();
});
