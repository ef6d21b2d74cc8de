/*
 * Checks what the main store keeps in local storage, how it starts on different systems and how it
 * copies settings from the core. The store takes its starting values while its module loads, so
 * `openWindow` imports a fresh copy each time, and a second import stands for a page opened later.
 * Tests either read the stored item back or compare the state after `initializeSettings`.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { StreamDraft } from '../../common/types/ai/aiSession';
import type { SettingValues } from '../../common/types/system/setting';
import { startFakeCore } from '../api/fakeCore';

beforeEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  // Without this the next import would return the store of the previous test, with its state.
  vi.resetModules();
  localStorage.clear();
});

/** A page with a store of its own; the browser says on which system and in which language. */
async function openWindow({ platform = 'Win32', language = 'zh-TW' } = {}) {
  // Must come before the import, since the new store looks at the platform and language as it is
  // created.
  vi.stubGlobal('navigator', { platform, language });
  const { useStore } = await import('./useStore');
  return useStore;
}

/**
 * Gives undefined when nothing is stored: the text "null" parses to null, and `?.` stops there.
 */
const readStored = () => JSON.parse(localStorage.getItem('Zezar-theme-settings') ?? 'null')?.state;

it('stores the choices of the user and nothing of the notes', async () => {
  const store = await openWindow();
  store.getState().setTheme('dark');
  // The exact list guards both ways: a field added to the stored ones by accident fails here just
  // like one that was lost.
  expect(Object.keys(readStored()).sort()).toEqual([
    'aiActiveConvId',
    'aiCommandCenterEnabled',
    'aiConversations',
    'aiNoteConversationMap',
    'aiPanelMode',
    'backgroundPattern',
    'christmasMode',
    'contextMenuItems',
    'editorMode',
    'floatingPanelItems',
    'maskOpacity',
    'patternOpacity',
    'primaryColor',
    'theme',
    'titleBarStyle',
    'toolbarOrder',
    'wallpaperPath',
    'whiteboardStyle',
  ]);
  // Storage is kept while the module is dropped, so the dark theme can only come from the stored
  // item.
  vi.resetModules();
  expect((await openWindow()).getState().theme).toBe('dark');
});

it('stores the heads of the latest sixty conversations', async () => {
  const { getState } = await openWindow();
  // Titles run from 0 to 74 with the newest first, so the sixty that are stored are 74 down to 15.
  for (let index = 0; index < 75; index++) getState().aiNewChat({ title: `${index}`, mode: 'task-planning' });
  const { aiConversations } = readStored();
  expect(aiConversations).toHaveLength(60);
  expect(aiConversations[0]).toMatchObject({ title: '74', source: 'task-planning', messages: [] });
  // The mode given to `aiNewChat` is stored as `source`, not under its own name.
  expect(aiConversations[0]).not.toHaveProperty('mode');
});

it('writes nothing of its own accord while a reply grows', async () => {
  const { getState } = await openWindow();
  const id = getState().aiNewChat();
  // Set up after the chat was created, so only writes during the reply are counted. The spy still
  // lets them through, which the last check relies on.
  const written = vi.spyOn(Storage.prototype, 'setItem');
  const draft: StreamDraft = { streamContent: 'x', toolCalls: [], steps: [], activeTool: null };
  const reply = { id, title: '回复', noteId: null, source: 'general', messages: [], createdAt: 1 } as const;
  for (let updatedAt = 1; updatedAt <= 3; updatedAt++) {
    getState().aiSetStream(id, { requestId: 'r', draft });
    getState().aiApplyConversation({ ...reply, updatedAt });
  }
  expect(written).not.toHaveBeenCalled();
  // Ending the stream is what brings the write, and it holds the last of the three updates.
  getState().aiSetStream(id, null);
  expect(readStored().aiConversations[0]).toMatchObject({ title: '回复', updatedAt: 3 });
});

// "zh" alone counts as Chinese, but "zhx" doesn't: the language code has to match, not merely its
// first letters. Linux gets the title bar of Windows.
it.each([
  ['MacIntel', 'zh', { titleBarStyle: 'mac', language: 'zh-CN' }],
  ['Linux x86_64', 'zhx', { titleBarStyle: 'windows', language: 'en-US' }],
])('starts on %s in "%s" as it is used there', async (platform, language, expected) => {
  expect((await openWindow({ platform, language })).getState()).toMatchObject(expected);
});

// Emptiness means different things: an empty theme or editor mode is no choice and leaves the
// current one, while an empty name or wallpaper is a value and clears what was there. A setting
// that is missing altogether changes nothing.
it.each<[string, SettingValues, object]>([
  [
    'empty choices of some',
    { theme: '', editorMode: '', language: null },
    { theme: 'dark', editorMode: 'markdown' },
  ],
  [
    'empty values of others',
    { userName: '', wallpaperPath: null, toolbarOrder: '', christmasMode: 0 },
    { userName: '', wallpaperPath: '', toolbarOrder: null, christmasMode: false },
  ],
  [
    'values in their own form',
    { patternOpacity: '0.5', whiteboardStyle: 'odd', customThemeColor: '#123456', titleBarStyle: 'mac' },
    { patternOpacity: 0.5, whiteboardStyle: 'neat', primaryColor: '#123456', titleBarStyle: 'mac' },
  ],
  [
    'nothing that another device has stored in a form which no window can draw',
    {
      theme: { a: 1 },
      userAvatar: 5,
      userName: ['Li'],
      toolbarOrder: { a: 1 },
      contextMenuItems: [null, 'cut'],
    },
    { theme: 'dark', userAvatar: '', userName: '', toolbarOrder: null, contextMenuItems: ['cut'] },
  ],
  ['nothing of what is not stored', {}, { userName: 'Li', christmasMode: true, toolbarOrder: ['bold'] }],
])('copies settings: %s', async (_what, stored, expected) => {
  const store = await openWindow();
  const chosen = { userName: 'Li', christmasMode: true, toolbarOrder: ['bold'], wallpaperPath: 'a.png' };
  // These differ from the expected results wherever a setting should be copied, so a value that
  // was kept can be told from one that was taken over.
  store.setState({ ...chosen, theme: 'dark', editorMode: 'markdown', whiteboardStyle: 'sketchy' });
  startFakeCore({ 'setting:get-all': () => ({ success: true, data: stored }) });
  await store.getState().initializeSettings();
  expect(store.getState()).toMatchObject(expected);
});

// Neither the user's call nor the stored setting gets through: both ask for "windows", and the
// style stays "mac".
it('leaves the title bar of macOS as it is', async () => {
  const { getState } = await openWindow({ platform: 'MacIntel' });
  startFakeCore({ 'setting:get-all': () => ({ success: true, data: { titleBarStyle: 'windows' } }) });
  getState().setTitleBarStyle('windows');
  await getState().initializeSettings();
  expect(getState().titleBarStyle).toBe('mac');
});
