/*
 * Tests the filter popover together with its toggle button and the hook that holds its visibility:
 * where it opens, how dragging changes and stores that place, and how focus moves in and back out.
 * The layout is faked with fixed sizes, from which the expected pixel values follow.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { useRef } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { renderInPage } from '../../theme/renderInPage';
import { FilterPopover } from './FilterPopover';
import { FilterToggleButton } from './FilterToggleButton';
import { useFiltersVisibility } from './useFiltersVisibility';

const KEY = 'zezar.filterPopover.dragPosition';

beforeEach(() => {
  localStorage.clear();
  Object.assign(window, { innerWidth: 1000, innerHeight: 800 });
  // The test DOM has no layout, so sizes are made up. The field spans 60 to 360 across and 50 to
  // 90 down; other elements measure 300 by 400 and lie where their inline style puts them, which
  // lets a drag start from the panel's current place.
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockImplementation(function (this: HTMLElement) {
    const isField = this.classList.contains('MuiTextField-root');
    if (isField) return new DOMRect(60, 50, 300, 40);
    return new DOMRect(Number.parseFloat(this.style.left), Number.parseFloat(this.style.top), 300, 400);
  });
});
afterEach(() => vi.restoreAllMocks());

/**
 * The outer class is the one that the default placement looks for around the anchor.
 */
function Fixture() {
  const anchor = useRef<HTMLButtonElement>(null);
  const { filtersVisible, toggleFiltersVisibility, setFiltersVisible } =
    useFiltersVisibility('old_filters_visible');
  return (
    <div className="MuiTextField-root">
      <FilterToggleButton ref={anchor} filtersVisible={filtersVisible} onToggle={toggleFiltersVisibility} />
      <FilterPopover open={filtersVisible} anchorRef={anchor} onClose={() => setFiltersVisible(false)}>
        <input aria-label="inside" />
      </FilterPopover>
    </div>
  );
}

const toggle = () => fireEvent.click(screen.getByRole('button', { name: '显示/隐藏筛选器' }));
const place = () => {
  const { left, top, width } = screen.getByRole('dialog').style;
  return [left, top, width].join(' ');
};

// By default x is 360 - 300 = 60 and y is 90 + 6 = 96. A stored x that is text counts as no
// position. The far one is pulled in to 1000 - 300 - 12 = 688 and 800 - 400 - 12 = 388.
it.each([
  ['nothing', null, '60px 96px 300px'],
  ['no position', '{"x":"10","y":20}', '60px 96px 300px'],
  ['a position', '{"x":400,"y":20}', '400px 20px 300px'],
  ['one outside the window', '{"x":4000,"y":2000}', '688px 388px 300px'],
])('opens beneath the search field, or where it was dragged to: %s stored', (_case, stored, expected) => {
  if (stored) localStorage.setItem(KEY, stored);
  renderInPage(<Fixture />);
  toggle();
  expect(place()).toBe(expected);
});

it('remembers where it is dragged to until its header is double-clicked', () => {
  renderInPage(<Fixture />);
  toggle();
  const header = screen.getByText('筛选');
  fireEvent.mouseDown(header, { clientX: 100, clientY: 100 });
  // The pointer moves by 100 and 50, taking the panel from 60, 96 to 160, 146.
  fireEvent.mouseMove(window, { clientX: 200, clientY: 150 });
  fireEvent.mouseUp(window);
  expect(place()).toBe('160px 146px 300px');
  expect(localStorage.getItem(KEY)).toBe('{"x":160,"y":146}');
  fireEvent.doubleClick(header);
  expect(place()).toBe('60px 96px 300px');
  expect(localStorage.getItem(KEY)).toBeNull();
});

it('is entered and left by keyboard', async () => {
  localStorage.setItem('old_filters_visible', 'true');
  renderInPage(<Fixture />);
  // The old entry is removed without opening the panel, so the toggle below opens it.
  expect(localStorage.getItem('old_filters_visible')).toBeNull();
  toggle();
  expect(document.activeElement).toBe(screen.getByRole('dialog'));
  act(() => screen.getByLabelText('inside').focus());
  fireEvent.keyDown(screen.getByLabelText('inside'), { key: 'Escape' });
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(document.activeElement).toBe(screen.getByRole('button', { name: '显示/隐藏筛选器' }));
});
