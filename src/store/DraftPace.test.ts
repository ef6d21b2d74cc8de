/*
 * Runs DraftPace on a fake clock, with a draft every 50 ms, to see which drafts are passed over.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { emptyDraft } from '../../common/chat/draft';
import type { StreamEvent } from '../../common/types/ai/aiSession';
import { DraftPace } from './DraftPace';

const event = (streamContent: string | null): StreamEvent => ({
  conversationId: 'a',
  requestId: 'r',
  draft: streamContent === null ? null : { ...emptyDraft(), streamContent },
});

// After 10 ms of drawing there is no rest. Drawing for 200 ms is followed by a rest of 200 ms, in
// which 12 and 123 are replaced by 1234.
it.each([
  [10, ['1', '12', '123', '1234', undefined]],
  [200, ['1', '1234', undefined]],
])('shows of drafts that take %i ms to draw %j, and the end at once', async (ms, expected) => {
  vi.useFakeTimers({ toFake: ['performance', 'setTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const shown: (string | undefined)[] = [];
  const pace = new DraftPace(({ draft }) => {
    shown.push(draft?.streamContent);
    // Moving the clock inside the callback stands for slow drawing.
    vi.advanceTimersByTime(ms);
  });
  for (const text of ['1', '12', '123', '1234']) {
    pace.take(event(text));
    await vi.advanceTimersByTimeAsync(50);
  }
  pace.take(event(null));
  expect(shown).toEqual(expected);
  await vi.advanceTimersByTimeAsync(1000);
  expect(shown).toEqual(expected);
});
