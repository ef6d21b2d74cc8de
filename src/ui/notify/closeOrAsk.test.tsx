/*
 * Checks how an open dialog with typed content behaves when the window is about to close: the
 * flush is refused in time, one question stays open throughout, and a late yes still closes the
 * dialog.
 */
import { renderHook } from '@testing-library/react';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { goesOnEditing } from '../../../common/goesOnEditing';
import { startFakeCore } from '../../api/fakeCore';
import { flushEditorSaves } from '../../store/saving/saveBarrier';
import { useCloseOrAsk } from './closeOrAsk';
import { type NotifyEvent, subscribeNotify } from './notify';

/** After which the core reports a page that hasn't saved. */
const PATIENCE_OF_CORE_MS = 30_000;

afterEach(() => vi.useRealTimers());

it('brings its window forward each time the program is to end, asks once, and takes silence for no', async () => {
  vi.useFakeTimers();
  const core = startFakeCore({ 'window:show': () => true });
  const asked: NotifyEvent[] = [];
  onTestFinished(subscribeNotify((event) => asked.push(event)));
  const close = vi.fn();
  renderHook(() => useCloseOrAsk({ hasTyped: true, close }));

  // The question from the first round is still unanswered in the second, so the window is shown
  // again but nothing new is asked.
  for (const times of [1, 2]) {
    const outcome = flushEditorSaves({ reason: 'close' }).catch((error: unknown) => error);
    // 29,999 ms lies past the 25,000 ms that the dialog waits for an answer and just before the
    // core would give up.
    await vi.advanceTimersByTimeAsync(PATIENCE_OF_CORE_MS - 1);
    // The plain string wins the race only if the flush hasn't settled yet, so this fails instead
    // of hanging.
    expect(await Promise.race([outcome, 'nothing yet'])).toEqual(goesOnEditing());
    expect(core.asked('window:show')).toHaveLength(times);
  }
  const [question, ...others] = asked;
  if (question?.type === 'confirm') question.resolve(true);
  await vi.waitFor(() => expect(close).toHaveBeenCalledOnce());
  expect(others).toEqual([]);
});
