/*
 * Checks which button a double click reaches after a press has added a row: the field's own, or
 * the row now under the pointer. Nothing really moves here; `clientX` alone tells where the
 * pointer is.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { pressAgain } from './pressAgain';

const click = (element: HTMLElement, clientX: number, detail = 1) => {
  const at = { clientX, detail };
  fireEvent.mouseMove(element, at);
  fireEvent.mouseDown(element, at);
  fireEvent.click(element, at);
};

it.each([
  ['the button, which has moved on', { typed: '乙', clientX: 12, next: ['add'] }],
  ['the new row, to which the pointer was moved', { typed: '乙', clientX: 40, next: ['row', 'row'] }],
  ['the new row, when nothing more was typed', { typed: '', clientX: 12, next: ['row', 'row'] }],
])('gives the next double click to %s, and keys to what has the keyboard', (_, { typed, clientX, next }) => {
  const press = vi.fn();
  render(
    <>
      <button type="button" onClick={() => press('row')}>
        row
      </button>
      <div ref={pressAgain}>
        <input />
        <button type="button" onClick={() => press('add')}>
          add
        </button>
      </div>
    </>,
  );
  click(screen.getByText('add'), 10);
  if (typed) fireEvent.input(screen.getByRole('textbox'), { target: { value: typed } });
  // From 10 to 12 is within the 12 pixels of rest, 40 is beyond. Passed on, both halves make one
  // `add`; otherwise the row gets two presses.
  for (const half of [1, 2]) click(screen.getByText('row'), clientX, half);
  // Its `detail` is 0, as for a key, so the row gets it in each case.
  fireEvent.click(screen.getByText('row'));
  expect(press.mock.calls.flat()).toEqual(['add', ...next, 'row']);
});
