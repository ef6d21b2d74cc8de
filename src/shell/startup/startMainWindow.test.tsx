/*
 * Runs the whole main window through startMainWindow against a fake core, and judges it by the
 * stores, the toasts and what the core was asked. The core speaks to the window in two ways:
 * core.push sends events of the bridge, and sendLegacy calls what was registered on the older
 * channels. Before each test the stores and the core's answers are set back. After it the window
 * is ended, so that its listeners don't hear the next test.
 */
import { fireEvent, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { noteRecord, todoRecord } from '../../../common/testRecords';
import type { NoteRecord } from '../../../common/types/notes/note';
import type { AppUpdate } from '../../../common/types/system/appUpdate';
import type { SettingValues } from '../../../common/types/system/setting';
import { startFakeCore } from '../../api/fakeCore';
import { translate } from '../../i18n/translate';
import { useHomeStore } from '../../store/home';
import type { RestorableView, StartupView } from '../../store/home/startupViews';
import { usePrefsStore } from '../../store/usePrefsStore';
import { useStore } from '../../store/useStore';
import { shortcutManager } from '../../utils/shortcuts/ShortcutManager';
import { findOpenDraft, useWindowStore } from '../layout/useWindowStore';
import { collectToasts, resetWindow } from '../testWindow';
import { startMainWindow } from './startMainWindow';

/**
 * The one note the core has. Its title in the list is the sign that loading is done.
 */
const stored = noteRecord({ id: 1, title: 'Stored' });
/**
 * The core's answers read these variables when it is asked, so a test can change them even after
 * the start.
 */
let settings: SettingValues;
let update: AppUpdate;
let canCreate: boolean;
let core: ReturnType<typeof startFakeCore>;
/**
 * One hearer for each channel. What is left in it after the end is a listener that was forgotten.
 */
let legacy: Map<string, (event: { channel: string }, payload: unknown) => void>;
let end: (() => void) | undefined;

beforeEach(() => {
  resetWindow();
  // The true replaces the state instead of merging into it, so nothing that a former test has set
  // lives on.
  usePrefsStore.setState(usePrefsStore.getInitialState(), true);
  useHomeStore.setState(useHomeStore.getInitialState(), true);
  // The manager is shared by all tests here. Without this, waiting for isInitialized would succeed
  // at once on account of a former test.
  shortcutManager.isInitialized = false;
  settings = {};
  canCreate = true;
  update = {
    currentVersion: '1.0.0',
    latestVersion: '1.1.0',
    hasUpdate: true,
    downloadUrl: 'https://zezar.example/1.1.0',
    publishedAt: '',
    source: 'github-api',
  };
  // Gives all notes as a single page, so that there is no second one to ask for.
  const page = (notes: readonly NoteRecord[]) => ({
    success: true as const,
    data: { notes, pagination: { page: 1, limit: 100_000, total: notes.length, totalPages: 1 } },
  });
  core = startFakeCore({
    'setting:get-all': () => ({ success: true, data: settings }),
    'setting:get': () => ({ success: true }),
    'note:get-all': () => page([stored]),
    'note:get-deleted': () => page([]),
    'note:create': (note) =>
      canCreate
        ? { success: true, data: noteRecord({ id: 2, title: note?.title ?? '' }) }
        : { success: false, error: '磁盘已满' },
    'todo:getAll': () => ({ success: true, data: [todoRecord({ id: 7, content: 'Call' })] }),
    'system:get-version': () => '1.0.0',
    'system:get-distribution': () => 'direct',
    'system:check-for-updates': () => ({ success: true, data: update }),
    'system:open-external': () => ({ success: true }),
  });
  legacy = new Map();
  // Adds the older channels to the bridge. It has to stand before start(), which is when the
  // window registers on them.
  vi.stubGlobal('appBridge', {
    ...appBridge,
    legacyIpc: {
      on: (event: string, hear: () => void) => legacy.set(event, hear),
      removeAllListeners: (event: string) => legacy.delete(event),
    },
  });
});
afterEach(() => {
  // Ends the window while the stubbed bridge is still there. A test that has ended it already
  // comes here a second time, so ending twice must do no harm.
  end?.();
  end = undefined;
  vi.unstubAllGlobals();
});

const start = () => {
  end = startMainWindow();
};
const titles = () => useStore.getState().notes.map(({ title }) => title);
/**
 * When nobody hears the channel, nothing happens here, and the test fails at what it expects
 * afterwards.
 */
const sendLegacy = (channel: string, payload?: unknown) => legacy.get(channel)?.({ channel }, payload);

it('loads settings and notes, and leaves no listener behind', async () => {
  settings = { language: 'en-US', theme: 'dark' };
  start();
  await waitFor(() => expect(titles()).toEqual(['Stored']));
  await waitFor(() => expect(useStore.getState()).toMatchObject({ theme: 'dark', appVersion: '1.0.0' }));
  // One start must load the notes once, however many parts of the window need them.
  expect(core.asked('note:get-all')).toHaveLength(1);

  // The sync reports that it moved nothing, and still the settings are read again: the words turn
  // from English to Chinese without a restart.
  settings = { language: 'zh-CN' };
  const nothing = { uploaded: 0, downloaded: 0, deleted: 0, skipped: 0, errors: 0, errorDetails: [] };
  core.push('sync:complete', { success: true, duration: 1, ...nothing });
  await waitFor(() => expect(translate('common.notes')).toBe('笔记'));

  end?.();
  expect([core.listenerCount(), legacy.size]).toEqual([0, 0]);
});

it.each<[StartupView, RestorableView, string]>([
  ['last', 'todo', 'todo'],
  ['ai', 'todo', 'ai'],
])('starts with the view "%s" (last: %s)', (startupView, lastView, view) => {
  useHomeStore.setState({ startupView, lastView });
  start();
  expect(useStore.getState().currentView).toBe(view);
  useStore.getState().setCurrentView('settings');
  expect(useHomeStore.getState().lastView).toBe(view);
});

describe('a newer version', () => {
  it('is offered with its download', async () => {
    const toasts = collectToasts();
    start();
    await waitFor(() => expect(toasts.map(({ text }) => text)).toEqual(['Zezar 1.1.0 已发布']));
    toasts[0]?.press?.();
    expect(core.asked('system:open-external')).toEqual([['https://zezar.example/1.1.0']]);
  });

  it('is not looked for when the user wants none', async () => {
    usePrefsStore.setState({ autoCheckUpdates: false });
    start();
    // The question for the distribution shows that the start has come this far. The timeout then
    // lets pending promises run on, so that an unwanted check would have been sent before the last
    // line looks.
    await waitFor(() => expect(core.asked('system:get-distribution')).toHaveLength(1));
    await new Promise((resolve) => setTimeout(resolve));
    expect(core.asked('system:check-for-updates')).toEqual([]);
  });
});

describe('the core', () => {
  beforeEach(async () => {
    start();
    // The first load must be over, or it could overwrite what the tests push or set.
    await waitFor(() => expect(titles()).toEqual(['Stored']));
  });

  it('tells of notes that came or changed elsewhere', () => {
    const heard = vi.fn();
    window.addEventListener('ai-notes-updated', (event) => heard((event as CustomEvent).detail));
    core.push('note:created', noteRecord({ id: 3, title: 'Phone' }));
    core.push('note:updated', noteRecord({ id: 1, title: 'Renamed' }));
    // An empty list must raise no event in the page, so one call is expected below and not two.
    core.push('ai:notes-changed', []);
    core.push('ai:notes-changed', [noteRecord({ id: 3, title: 'Summed up' })]);
    // Note 3 comes in as "Phone" before the stored one and is then renamed in its place; note 1
    // goes from "Stored" to "Renamed". The event in the page carries the id as text.
    expect(titles()).toEqual(['Summed up', 'Renamed']);
    expect(heard.mock.calls).toEqual([[{ noteIds: ['3'] }]]);
  });

  it('is asked for what it could not tell of when the user comes back', async () => {
    // Stands for a change that the window missed: its title differs from the core's until the
    // focus makes it load again.
    useStore.getState().updateNoteInList({ id: 1, title: 'Out of date' });
    fireEvent.focus(window);
    await waitFor(() => expect(titles()).toEqual(['Stored']));
  });

  it('asks for a new note, which takes the place of the trash', async () => {
    // Starts from another view with the trash open, as both would hide the new note.
    useStore.setState({ currentView: 'todo', noteTrashOpen: true });
    sendLegacy('create-new-note');
    await waitFor(() => expect(useStore.getState().selectedNoteId).toBe(2));
    expect(useStore.getState()).toMatchObject({ currentView: 'notes', noteTrashOpen: false });
  });

  it('hears when a note could not be made', async () => {
    const toasts = collectToasts();
    canCreate = false;
    useStore.setState({ currentView: 'todo' });
    core.push('app-menu:command', { command: 'new-note' });
    await waitFor(() => expect(toasts).toMatchObject([{ text: '新建笔记失败：磁盘已满' }]));
    expect(useStore.getState().currentView).toBe('todo');
  });

  it('opens the todo of a reminder, whose id may come as text', async () => {
    sendLegacy('todo:focus', '7');
    await waitFor(() => expect(useWindowStore.getState().editedTodo?.content).toBe('Call'));
    expect(useStore.getState().currentView).toBe('todo');
  });

  it('begins a new todo', () => {
    sendLegacy('create-new-todo');
    expect(useStore.getState().currentView).toBe('todo');
    expect(findOpenDraft(useWindowStore.getState())?.values.content).toBe('');
  });

  it('opens a note that this window has not loaded yet', async () => {
    useStore.setState({ notes: [], currentView: 'settings' });
    core.push('app-menu:command', { command: 'open-note', payload: 1 });
    // The view changes last, after the loading and the selecting, so waiting for it is enough for
    // the line below.
    await waitFor(() => expect(useStore.getState().currentView).toBe('notes'));
    expect([titles(), useStore.getState().selectedNoteId]).toEqual([['Stored'], 1]);
  });

  it('leads to the screen that a card or the menu names', () => {
    core.push('app:open-view', { pluginStore: true });
    expect(useStore.getState().currentView).toBe('plugins');
    core.push('app-menu:command', { command: 'view', payload: 'timeline' });
    // No waiting is needed: with no dialog open, the command is carried out before push returns.
    expect(useStore.getState().currentView).toBe('timeline');
  });

  it('reads which note is on the screen', () => {
    useStore.setState({ selectedNoteId: 1 });
    expect(window.__zezarVisibleNoteId).toBe(1);
    // The note stays selected under the trash, but the user no longer sees it, so the core must
    // read null.
    useStore.setState({ noteTrashOpen: true });
    expect(window.__zezarVisibleNoteId).toBeNull();
  });
});

describe('the keys of the panels', () => {
  const open = () => {
    const { aiCommandCenterOpen, noteNavigatorOpen } = useStore.getState();
    return {
      ai: aiCommandCenterOpen,
      navigator: noteNavigatorOpen,
      palette: useWindowStore.getState().isPaletteOpen,
    };
  };

  it('open and close them, and do nothing else', async () => {
    start();
    // The keys are heard only after the shortcuts have been initialized. One pressed earlier would
    // go unnoticed.
    await waitFor(() => expect(shortcutManager.isInitialized).toBe(true));
    // fireEvent answers false when the default was prevented, which shows that the browser doesn't
    // get the key as well.
    expect(fireEvent.keyDown(document.body, { key: 'k', ctrlKey: true })).toBe(false);
    fireEvent.keyDown(document.body, { key: 'j', metaKey: true });
    fireEvent.keyDown(document.body, { key: 'P', ctrlKey: true, shiftKey: true });
    expect(open()).toEqual({ ai: true, navigator: true, palette: true });
    fireEvent.keyDown(document.body, { key: 'k', ctrlKey: true });
    // One modifier too many is another key. It passes untouched, hence true, and the assistant
    // stays closed.
    expect(fireEvent.keyDown(document.body, { key: 'k', ctrlKey: true, altKey: true })).toBe(true);
    expect(open()).toEqual({ ai: false, navigator: true, palette: true });
  });

  it('leave the key of an assistant that is off to the others', async () => {
    start();
    await waitFor(() => expect(shortcutManager.isInitialized).toBe(true));
    const navigator = shortcutManager.getShortcut('panels.noteNavigator');
    // Now both panels have Ctrl+K. The assistant comes first in the order of the panels, but it is
    // off, so the search goes on to the navigator.
    if (navigator)
      shortcutManager.updateShortcuts({ 'panels.noteNavigator': { ...navigator, currentKey: 'Ctrl+K' } });
    useStore.getState().setAiCommandCenterEnabled(false);
    fireEvent.keyDown(document.body, { key: 'k', ctrlKey: true });
    expect(open()).toEqual({ ai: false, navigator: true, palette: false });
  });

  it('let no selected text be replaced by what is typed for an assistant that is off', async () => {
    start();
    await waitFor(() => expect(shortcutManager.isInitialized).toBe(true));
    useStore.getState().setAiCommandCenterEnabled(false);
    const text = document.createElement('textarea');
    document.body.append(text);
    onTestFinished(() => text.remove());
    text.value = 'precious';
    text.focus();
    text.select();
    // Control is released before the question mark, which is thus plain typing. The key has opened
    // nothing but has dropped the selection, so the mark goes behind "precious" instead of
    // replacing it.
    await userEvent.keyboard('{Control>}k{/Control}?');
    expect(text.value).toBe('precious?');
  });
});
