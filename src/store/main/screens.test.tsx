import { beforeEach, describe, expect, it } from 'vitest';
import type { PluginSnapshotWithIcon } from '../../../common/types/plugins/plugin';
import { startFakeCore } from '../../api/fakeCore';
import { useStore } from '../useStore';

const initial = useStore.getInitialState();
/**
 * Fetches the state at each call; a copy kept in a variable would still show the values from
 * before an action.
 */
const state = () => useStore.getState();

// The second argument replaces the state instead of merging into it, so fields that a test added
// go away too. The initial state holds the actions as well, so they survive.
beforeEach(() => useStore.setState(initial, true));

it('gives a request to the first who takes it', () => {
  state().openNoteSearch('计划');
  expect(state().currentView).toBe('notes');
  expect(state().consumeNoteSearchRequest()).toMatchObject({ query: '计划' });
  // Taking a request also clears it, so a second reader gets null.
  expect(state().consumeNoteSearchRequest()).toBeNull();
  state().setTodoNavigationRequest({ todoId: 3 });
  expect(state().consumeTodoNavigationRequest()).toMatchObject({
    filterBy: 'all',
    viewMode: 'focus',
    showCompleted: false,
    todoId: 3,
    autoStart: false,
  });
  expect(state().todoNavigationRequest).toBeNull();
});

it.each([
  [['todo'], 'todo', ['todo']],
  [['voice', 'todo'], 'todo', ['note']],
  [['note', 'todo', 'voice'], 'todo', ['note', 'whiteboard']],
  [[], 'note', ['whiteboard', 'todo']],
  [['todo'], 'note', ['todo', 'note']],
] as const)('turns the timeline types %j with "%s" into %j', (types, toggled, expected) => {
  // Plugins set what they like.
  useStore.setState({ timelineFilter: { ...state().timelineFilter, types: types as readonly [] } });
  state().toggleTimelineType(toggled);
  expect(state().timelineFilter.types).toEqual(expected);
});

it('opens the command center only while it is enabled', () => {
  state().setAiCommandCenterOpen(true);
  expect(state().aiCommandCenterOpen).toBe(true);
  // Switching it off must also close it while it is open, not just block the next opening.
  state().setAiCommandCenterEnabled(false);
  expect(state().aiCommandCenterOpen).toBe(false);
  state().setAiCommandCenterOpen(true);
  expect(state().aiCommandCenterOpen).toBe(false);
});

describe('the plugin store', () => {
  it('leaves the tab that widgets do not have', () => {
    // Sets the category too, to show that a change of type resets it to "all".
    state().setPluginStoreFilters({ tab: 'local', category: 'x' });
    state().setPluginStoreType('widget');
    expect(state().pluginStoreFilters).toEqual({
      type: 'widget',
      tab: 'market',
      category: 'all',
      search: '',
    });
  });

  it('lists the commands of plugins that are on, and follows single ones', async () => {
    // Malformed on purpose: the empty title must fall back to the id, the empty shortcut to null,
    // and of the surfaces only the trimmed text may remain.
    const command = { id: 'run', title: '', surfaces: [' toolbar ', '', 3], shortcut: '' };
    const plugins = [
      { id: 'on', enabled: true, manifest: { name: '番茄钟' }, commands: [command] },
      { id: 'off', enabled: false, manifest: {}, commands: [command] },
    ] as unknown as readonly PluginSnapshotWithIcon[]; // What plugins declare is not always well formed.
    startFakeCore({ 'plugin-store:list-installed': () => plugins });
    const [offered] = await state().refreshPluginCommands();
    expect(state().pluginCommands).toEqual([
      {
        pluginId: 'on',
        pluginName: '番茄钟',
        commandId: 'run',
        title: 'run',
        description: '',
        icon: null,
        shortcut: null,
        shortcutBinding: null,
        hidden: false,
        surfaces: ['toolbar'],
        raw: command,
      },
    ]);
    // Narrows the type for the lines below, as the first item of a list may be undefined.
    if (!offered) throw new Error('no command');
    // A new command id makes a second entry, which goes to the end.
    state().addPluginCommand({ ...offered, commandId: 'other' });
    // The same ids again change the first entry in place, so the new title comes first and the
    // list keeps its length of two.
    state().addPluginCommand({ ...offered, title: '开始' });
    expect(state().pluginCommands.map(({ title }) => title)).toEqual(['开始', 'run']);
    state().removePluginCommand('on', 'run');
    expect(state().pluginCommands.map(({ commandId }) => commandId)).toEqual(['other']);
  });
});

describe('the update check', () => {
  const found = {
    currentVersion: '1.0.0',
    latestVersion: '1.1.0',
    hasUpdate: true,
    downloadUrl: '',
    publishedAt: '',
    source: 'github-api',
  } as const;
  // Creates the rejection when the handler is called, so the second check in a test fails as well
  // and no rejected promise lies about beforehand.
  const fails = (message: string) => () => Promise.reject(new Error(message));

  it('tells of a newer version', async () => {
    startFakeCore({ 'system:check-for-updates': () => ({ success: true, data: found }) });
    await state().checkForUpdates();
    expect(state()).toMatchObject({
      appVersion: '1.0.0',
      appUpdateInfo: { checking: false, checked: true, latestVersion: '1.1.0', hasUpdate: true, error: '' },
    });
    // The answer carries an empty address, so the store has to supply one itself.
    expect(state().appUpdateInfo.downloadUrl).toMatch(/^https:/);
  });

  it.each([
    [
      'an answer without a version',
      () => ({ success: true, data: { ...found, latestVersion: '' } }) as const,
      '未获取到最新版本号',
    ],
    [
      'an older core',
      fails("No handler registered for 'system:check-for-updates'"),
      '更新检查模块已更新，请重启应用后再试',
    ],
    ['a failure without a reason', fails(''), '检查更新失败'],
  ])('shows %s, unless it is silent', async (_what, check, error) => {
    startFakeCore({ 'system:check-for-updates': check });
    expect(await state().checkForUpdates()).toEqual({ success: false, error });
    expect(state().appUpdateInfo).toMatchObject({ checking: false, checked: false, error });
    // The caller still learns the reason, but the state shows none, and the error of the first
    // check is gone from it.
    expect(await state().checkForUpdates({ silent: true })).toEqual({ success: false, error });
    expect(state().appUpdateInfo.error).toBe('');
  });
});

it('answers what became of todos only when the core says so', async () => {
  startFakeCore({
    'todo:batchDelete': () => ({ success: true }),
    'todo:batchComplete': () => ({ success: false, error: 'x' }),
  });
  expect(await state().batchDeleteTodos([1])).toEqual({ success: true });
  expect(await state().batchCompleteTodos([1])).toEqual({ success: false, error: 'x' });
  // This core was given no handler for tags, and the answer is still a list.
  expect(await state().getAllTags()).toEqual([]);
});
