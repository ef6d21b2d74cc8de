/*
 * Lets the loading of a piece fail once and succeed after that, and follows the boundary from its
 * error message to the drawn piece.
 */
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { lazily } from '../utils/lazily';
import { PieceBoundary } from './PieceBoundary';

afterEach(cleanup);

it('gets a piece at the second attempt whose code did not come at the first', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const load = vi
    .fn()
    .mockRejectedValueOnce(new Error('gone'))
    .mockResolvedValue({ Clock: () => 'noon' });
  const Clock = lazily<'Clock', object>(load, 'Clock');
  await act(async () =>
    render(
      <PieceBoundary>
        <Clock />
      </PieceBoundary>,
    ),
  );
  // The failed load isn't repeated by itself; only the press on the button below asks again.
  expect(load).toHaveBeenCalledOnce();
  await act(async () => fireEvent.click(screen.getByRole('button')));
  expect(document.body.textContent).toBe('noon');
});
