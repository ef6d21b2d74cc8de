/*
 * Checks how the preferences start, are stored and follow another window. The store reads its item
 * while its module loads, so each test first prepares local storage and then imports a fresh copy
 * through `openWindow`.
 */
import { beforeEach, expect, it, vi } from 'vitest';

beforeEach(() => {
  localStorage.clear();
  vi.resetModules();
});

async function openWindow() {
  const { usePrefsStore } = await import('./usePrefsStore');
  return usePrefsStore;
}

function storeItem(item: object): void {
  localStorage.setItem('Zezar-prefs', JSON.stringify(item));
}

it('creates the whole item with the first choice', async () => {
  const prefs = await openWindow();
  expect(localStorage.getItem('Zezar-prefs')).toBeNull();
  // One choice writes all 14 preferences, the untouched ones with their defaults; the setter
  // itself is not among them.
  prefs.getState().setPref('editorWidth', 'readable');
  const { state, version } = JSON.parse(localStorage.getItem('Zezar-prefs') ?? '');
  expect(version).toBe(1);
  expect(state).toMatchObject({ editorWidth: 'readable', todoSortBy: 'priority', autoCheckUpdates: true });
  expect(Object.keys(state)).toHaveLength(14);
});

// An older, a newer and a missing version are all accepted, and defaults fill what the item lacks.
it.each([{ version: 0 }, { version: 7 }, {}])('takes what is stored under %o', async (version) => {
  storeItem({ state: { editorFontSize: 'large', autoCheckUpdates: false }, ...version });
  expect((await openWindow()).getState()).toMatchObject({
    editorFontSize: 'large',
    autoCheckUpdates: false,
    todoDefaultDue: 'none',
  });
});

it('follows another window at once, and writes nothing back', async () => {
  const prefs = await openWindow();
  storeItem({ state: { editorWidth: 'readable' }, version: 1 });
  // Watched only from here on, so that the write of `storeItem` above doesn't count.
  const written = vi.spyOn(Storage.prototype, 'setItem');
  window.dispatchEvent(new StorageEvent('storage', { key: 'Zezar-prefs' }));
  expect(prefs.getState().editorWidth).toBe('readable');
  expect(written).not.toHaveBeenCalled();
  written.mockRestore();
});
