/*
 * Checks on which side of a press `AnchoredMenu` opens, and at which pixel. Each case renders it
 * with a faked menu size and compares the inline position of the element around the list.
 */
import MenuItem from '@mui/material/MenuItem';
import { screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderInPage } from '../../theme/renderInPage';
import { AnchoredMenu, type ContextMenuAnchor } from './AnchoredMenu';

/**
 * For the button at 500, 440 the room beneath is 768 - 460 - 300 = 8, less than the margin of 16,
 * so the menu goes above, to 440 - 300 = 140. Its right edge meets the button's: 520 - 200 = 320.
 */
const [WIDTH, HEIGHT] = [200, 300];

const button = (x: number, y: number): ContextMenuAnchor => {
  const el = document.createElement('button');
  el.getBoundingClientRect = () => new DOMRect(x, y, 20, 20);
  return { el };
};

// The window measures 1024 by 768.
it.each([
  ['beneath a button', button(500, 100), 320, 120],
  ['above a low one', button(500, 700), 320, 400],
  ['above one that is hardly low', button(500, 440), 320, 140],
  ['right of the pointer', { x: 500, y: 100 }, 501, 100],
  ['left of a pointer near the edge', { x: 900, y: 100 }, 696, 100],
  ['right of a low pointer', { x: 500, y: 700 }, 501, 452],
] as const)('opens %s', (_, anchor, left, top) => {
  vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(WIDTH);
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(HEIGHT);
  renderInPage(
    <AnchoredMenu anchor={anchor} onClose={() => {}}>
      <MenuItem>Delete</MenuItem>
    </AnchoredMenu>,
  );
  const { style } = screen.getByRole('menu').parentElement as HTMLElement;
  expect([style.left, style.top]).toEqual([`${left}px`, `${top}px`]);
});
