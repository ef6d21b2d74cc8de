/*
 * Takes the copy of prompts and bookmarks once round: fill the stores, let the copy reach the fake
 * setting in `stored`, empty the stores, and call `keepPageWords` again as a new page would.
 */
import { afterEach, expect, it, vi } from 'vitest';
import type { SettingValue } from '../../../common/types/system/setting';
import { startFakeCore } from '../../api/fakeCore';
import { useBookmarkStore } from '../useBookmarkStore';
import { usePrefsStore } from '../usePrefsStore';
import { keepPageWords } from './keepPageWords';

afterEach(() => void vi.useRealTimers());

it('copies prompts and bookmarks into the database, and brings them back to a page that has none', async () => {
  vi.useFakeTimers();
  let stored: SettingValue = null;
  startFakeCore({
    'setting:get': () => ({ success: true, data: stored }),
    'setting:set': (_key, value) => {
      stored = value;
      return { success: true };
    },
  });
  await keepPageWords();
  const prompts = { note: [{ id: 'a', label: '周报格式', prompt: '按三段写' }] };
  usePrefsStore.getState().setPref('aiQuickPromptSets', prompts);
  useBookmarkStore.getState().addBookmark(7, { anchorText: '第三章' });
  // Both changes came at the same fake instant, and each starts the pause of 2000 ms anew, so this
  // just reaches the one write.
  await vi.advanceTimersByTimeAsync(2000);
  const copy = stored;

  // The clock stands still from here, so the subscriptions of the first call can't write the
  // emptied stores over the copy.
  usePrefsStore.getState().setPref('aiQuickPromptSets', {});
  useBookmarkStore.getState().cleanup([]);
  stored = copy;
  await keepPageWords();
  expect(usePrefsStore.getState().aiQuickPromptSets).toEqual(prompts);
  expect(useBookmarkStore.getState().getBookmarks(7)).toMatchObject([{ anchorText: '第三章' }]);
});
