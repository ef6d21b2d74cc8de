import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { beforeEach, expect, it } from 'vitest';
import type { RequestChannel } from '../../../common/bridge';
import { success } from '../../../common/testAnswers';
import type { RegistryEntry } from '../../../common/types/plugins/pluginStore';
import type {
  DraftRequest,
  InstanceSummary,
  WidgetWithCode,
} from '../../../common/types/widgets/widgetSummary';
import { useTestDatabase } from '../../dao/testDatabase';
import { WidgetDAO } from '../../dao/WidgetDAO';
import type { DesktopWidgets } from '../../services/desktopCards/DesktopWidgets';
import { readRegistryFile, resolveRegistrySourcePath } from '../../services/plugins/registry';
import { createStandIn } from '../../services/testStandIn';
import type { WidgetService } from '../../services/widgets/WidgetService';
import { CodedError } from '../../utils/codedError';
import { useTestPages } from '../testPages';
import { type Registry, registerWidgetHandlers } from './widgetHandlers';

/**
 * Handed to the handlers as functions, so an assignment in a test takes effect although
 * registration has already run.
 */
let widgets: WidgetService | undefined;
let registry: Registry | undefined;
let cards: DesktopWidgets | undefined;
const pages = useTestPages(() =>
  registerWidgetHandlers(
    () => widgets,
    () => registry,
    () => cards,
  ),
);
const { ask } = pages;

// Undoes what the previous test assigned. The registry is left out, as only the store test sets
// it.
beforeEach(() => {
  widgets = createStandIn<WidgetService>();
  cards = createStandIn<DesktopWidgets>();
});

/**
 * The envelope of a failed request. Its code lets a page tell failures apart without reading the
 * message.
 */
const failure = (code: string, error: string) => ({ success: false, error, code });

// Each row holds the channel, the page's arguments and the call that must arrive. Rows with fewer
// arguments show what is filled in: widget:rpc turns missing parameters and context into two empty
// objects, and widget:get always asks for the code as well.
it.each<[RequestChannel, unknown[], unknown[]]>([
  ['widget:list', [], ['listWidgets']],
  ['widget:get', ['w'], ['getWidget', 'w', { withCode: true }]],
  ['widget:set-pinned', ['w', false], ['setPinned', 'w', false]],
  ['widget:delete', ['w'], ['deleteWidget', 'w']],
  ['widget:versions', ['w'], ['listVersions', 'w']],
  ['widget:rollback', ['w', 2], ['rollback', 'w', 2]],
  ['widget:approve', ['w'], ['approve', 'w']],
  ['widget:approve-network', ['w'], ['approveNetwork', 'w']],
  ['widget:decline-network', ['w'], ['declineNetwork', 'w']],
  ['widget:ai-usage', ['w'], ['getAiUsage', 'w']],
  ['widget:instances', ['w'], ['listInstances', 'w', {}]],
  ['widget:instances', ['w', { deleted: true }], ['listInstances', 'w', { deleted: true }]],
  ['widget:all-instances', [], ['listAllInstances']],
  ['widget:orphaned-instances', [], ['listOrphanedInstances']],
  ['widget:instance-get', ['i'], ['getInstance', 'i']],
  ['widget:instance-create', ['w', '二'], ['createInstance', 'w', '二']],
  ['widget:instance-rename', ['i', '二'], ['renameInstance', 'i', '二']],
  ['widget:instance-delete', ['i'], ['deleteInstance', 'i']],
  ['widget:instance-restore', ['i'], ['restoreInstance', 'i']],
  ['widget:rpc', ['i', 'data.list'], ['handleRpc', 'i', 'data.list', {}, {}]],
  [
    'widget:rpc',
    ['i', 'data.list', { collection: 'c' }, { placement: 'page' }],
    ['handleRpc', 'i', 'data.list', { collection: 'c' }, { placement: 'page' }],
  ],
  ['widget:save-draft', ['d'], ['saveDraft', 'd', {}]],
  ['widget:draft-discard', ['d'], ['discardDraft', 'd']],
  ['widget:desktop-pin', ['i'], ['pin', 'i', {}]],
  [
    'widget:desktop-pin',
    [{ cardId: 'focus' }, { size: 'medium' }],
    ['pin', { cardId: 'focus' }, { size: 'medium' }],
  ],
  ['widget:desktop-unpin', ['i'], ['unpin', 'i']],
  ['widget:desktop-set-size', ['i', 'medium'], ['setSize', 'i', 'medium']],
  ['widget:desktop-set-layer', ['i', 'top'], ['setLayer', 'i', 'top']],
  ['widget:desktop-list', [], ['list']],
  ['widget:desktop-restore-get', [], ['getRestoreOnLaunch']],
  ['widget:desktop-restore-set', [false], ['setRestoreOnLaunch', false]],
  ['widget:desktop-appearance-get', [], ['getAppearance']],
  ['widget:desktop-appearance-set', [{ blur: false }], ['setAppearance', { blur: false }]],
])('%s %j reaches its service', async (channel, args, call) => {
  expect(await ask(channel, ...args)).toEqual(success(call));
});

// No arguments are sent, so readiness has to be checked before they are used. widget:store-install
// names the widget service although the registry is absent too, so the service is checked first.
it.each<[RequestChannel, string]>([
  ['widget:list', '组件服务尚未就绪'],
  ['widget:data-overview', '组件服务尚未就绪'],
  ['widget:draft-ensure', '组件服务尚未就绪'],
  ['widget:import-file', '组件服务尚未就绪'],
  ['widget:export-file', '组件服务尚未就绪'],
  ['widget:store-list', '组件服务尚未就绪'],
  ['widget:store-install', '组件服务尚未就绪'],
  ['widget:desktop-list', '桌面组件尚未就绪'],
])('%s says that its service is not ready', async (channel, error) => {
  widgets = undefined;
  cards = undefined;
  expect(await ask(channel)).toEqual(failure('NOT_READY', error));
  // A service that isn't ready counts as an expected answer and leaves no trace in the log.
  expect(console.error).not.toHaveBeenCalled();
});

it('passes on the codes of errors, and logs those without one', async () => {
  const fail = (error: Error) => () => {
    throw error;
  };
  widgets = createStandIn<WidgetService>({
    deleteWidget: fail(new CodedError('NOT_FOUND', '组件不存在或已删除')),
    approve: fail(new Error('意外')),
  });
  // A plain Error from the cards gets the code ERROR like one from the widget service, but isn't
  // logged.
  cards = createStandIn<DesktopWidgets>({ setLayer: fail(new Error('layer 只能是 desktop / top')) });

  expect(await ask('widget:delete', 'w')).toEqual(failure('NOT_FOUND', '组件不存在或已删除'));
  expect(await ask('widget:desktop-set-layer', 'i', 'bottom')).toEqual(
    failure('ERROR', 'layer 只能是 desktop / top'),
  );
  // Has to stand before the next request, which does log.
  expect(console.error).not.toHaveBeenCalled();
  expect(await ask('widget:approve', 'w')).toEqual(failure('ERROR', '意外'));
  expect(console.error).toHaveBeenCalledWith('[Widget] widget:approve 失败:', expect.any(Error));
});

// This channel is told, not asked: no answer goes back, so an error from the service has nowhere
// to go and must not surface here.
it('tells which window takes the pointer, and survives a failure', () => {
  const heard: unknown[] = [];
  cards = createStandIn<DesktopWidgets>({
    setMouseCapture: (window, capture) => {
      // Recorded before the throw, which proves that the call arrived even though it failed.
      heard.push([window.id, capture]);
      throw new Error('closed');
    },
  });
  const [window] = pages.windows;
  pages.recording.channels.tell(window, 'widget:desktop-mouse-capture', true);
  expect(heard).toEqual([[window.id, true]]);
});

const manager = useTestDatabase();

it('shows the first 500 records of each collection and counts them all', async () => {
  const dao = new WidgetDAO(manager);
  // One record more than the limit, with keys from "000" to "500". The padding makes the order of
  // the text match that of the numbers; without it "10" would come before "2".
  dao.insertRecords(
    'i',
    'words',
    Array.from({ length: 501 }, (_, n) => ({ _sortKey: String(n).padStart(3, '0') })),
  );
  // Inserted after the words but expected before them, so the order of the answer is not that of
  // insertion.
  dao.insertRecords('i', 'books', [{ title: '茶经' }]);
  widgets = createStandIn<WidgetService>({ dao });

  const answer = await ask('widget:data-overview', 'i');
  expect(answer).toEqual(
    success([
      { collection: 'books', count: 1, records: [expect.objectContaining({ title: '茶经' })] },
      { collection: 'words', count: 501, records: expect.objectContaining({ length: 500 }) },
    ]),
  );
  // Number keys match places in the array. The last record shown is "499", so "500" is the one cut
  // off, while the count still says 501.
  expect(answer).toMatchObject({
    data: [{}, { records: { 0: { _sortKey: '000' }, 499: { _sortKey: '499' } } }],
  });
});

const STORED = { createdAt: 0, updatedAt: 0, isDeleted: false, deletedAt: null };
const instance = (id: string): InstanceSummary => ({
  ...STORED,
  id,
  widgetId: 'w',
  name: id,
  recordCount: 0,
  notes: [],
});

/** Keeps drafts as the widget service does; the widget "w" has the instances "a" and "b". */
function withDrafts() {
  // Nothing is ever removed, so size + 1 gives a new id each time, starting with "__draft__1".
  const drafts = new Map<string, { readonly code: string; readonly cloneDataFrom?: string }>();
  widgets = createStandIn<WidgetService>({
    validateCode: (code) => {
      // Stands for the check that comes before any draft is looked up or made.
      if (!code) throw new CodedError('INVALID_CODE', '组件代码为空');
      return { sizes: ['compact'] };
    },
    getDraft: (id) => drafts.get(id) ?? null,
    createDraft: (code, { cloneDataFrom }) => {
      const id = `__draft__${drafts.size + 1}`;
      drafts.set(id, { code, cloneDataFrom });
      return id;
    },
    // Gives both instances for any widget id, so a draft without cloned data means that the list
    // was not used at all.
    listInstances: () => [instance('a'), instance('b')],
  });
  // Lets a test look at the drafts themselves, which the answers don't show.
  return drafts;
}

it('reuses a draft only while its code is the same', async () => {
  withDrafts();
  const ensure = (draft: DraftRequest) => ask('widget:draft-ensure', draft);
  const draft = (draftId: string, reused: boolean) => success({ draftId, reused, sizes: ['compact'] });

  expect(await ensure({ code: '<p>1</p>' })).toEqual(draft('__draft__1', false));
  expect(await ensure({ draftId: '__draft__1', code: '<p>1</p>' })).toEqual(draft('__draft__1', true));
  // The id is known but its code is "<p>1</p>", so a second draft is made.
  expect(await ensure({ draftId: '__draft__1', code: '<p>2</p>' })).toEqual(draft('__draft__2', false));
  // The id is unknown. Draft 2 holds the same code, yet a third is made: drafts are found by id
  // and not searched by code.
  expect(await ensure({ draftId: '__draft__9', code: '<p>2</p>' })).toEqual(draft('__draft__3', false));
  // The validation throws first, so the empty code never becomes a draft.
  expect(await ensure({ code: '' })).toEqual(failure('INVALID_CODE', '组件代码为空'));
});

// "b" exists and is taken; "x" doesn't, so the first instance stands in, as it does when no
// instance is named. Without a widget no instances are listed, and the "a" in the last row has no
// effect.
it.each([
  [{ widgetId: 'w', instanceId: 'b' }, 'b'],
  [{ widgetId: 'w', instanceId: 'x' }, 'a'],
  [{ widgetId: 'w' }, 'a'],
  [{ widgetId: null, instanceId: 'a' }, undefined],
])('previews %j with the data of %s', async (shown, cloneDataFrom) => {
  const drafts = withDrafts();
  await ask('widget:draft-ensure', { code: '<p></p>', ...shown });
  // Comparing the whole list also shows that each request made exactly one draft.
  expect([...drafts.values()]).toEqual([{ code: '<p></p>', cloneDataFrom }]);
});

it('imports a file as an outside widget', async () => {
  const { dialogs } = pages.recording;
  const file = path.join(pages.folder, '天气.html');
  writeFileSync(file, '<p>晴</p>');
  // The answers are used up in order: a file that exists, one that doesn't, and then none, which
  // counts as cancelling.
  dialogs.openAnswers.push([file], [path.join(pages.folder, 'gone.html')]);

  const widget = { code: '<p>晴</p>', source: 'import', trusted: false, versionNote: '从 天气.html 导入' };
  expect(await ask('widget:import-file')).toEqual(success(['createWidget', widget]));
  // The file system's own code reaches the page, while a cancelled dialog below is a success with
  // null.
  expect(await ask('widget:import-file')).toEqual(failure('ENOENT', expect.any(String)));
  expect(await ask('widget:import-file')).toEqual(success(null));
  expect(dialogs.shown[0]).toEqual({
    title: '导入组件',
    properties: ['openFile'],
    filters: [{ name: 'Zezar 组件', extensions: ['html', 'htm'] }],
  });
});

/**
 * The slash in the name is deliberate: a file name can't contain it, so the export has to replace
 * it.
 */
const WIDGET: WidgetWithCode = {
  ...STORED,
  id: 'w',
  name: '天气/空气',
  code: '<p>晴</p>',
  source: 'ai',
  storeId: null,
  pinned: true,
  manifest: {
    name: '天气/空气',
    description: '',
    help: '',
    icon: '',
    sdkVersion: 1,
    sizes: ['medium'],
    libs: [],
    data: {},
    imports: [],
    permissions: [],
    network: [],
  },
  manifestError: null,
  pendingApproval: false,
  network: { hosts: [], pending: [], declined: false },
};

it('exports a widget under a name that every system allows', async () => {
  const { dialogs } = pages.recording;
  widgets = createStandIn<WidgetService>({
    getWidget: (id) => (id === 'nameless' ? { ...WIDGET, name: '' } : WIDGET),
  });
  const file = path.join(pages.folder, 'out.html');
  // Longer than the new content, so any remainder of the old file would show in the comparison
  // below.
  writeFileSync(file, 'an older and longer export');
  // A single answer for two exports, so the second dialog is cancelled and yields null. Its
  // suggested name is still recorded.
  dialogs.saveAnswers.push(file);

  expect(await ask('widget:export-file', 'w')).toEqual(success(file));
  expect(readFileSync(file, 'utf8')).toBe('<p>晴</p>');
  expect(await ask('widget:export-file', 'nameless')).toEqual(success(null));
  expect(dialogs.shown).toMatchObject([
    { title: '导出组件', defaultPath: '天气_空气.zezar-widget.html' },
    { defaultPath: 'widget.zezar-widget.html' },
  ]);
});

it('offers the widgets of the store', async () => {
  // Collects the entries of every listing, so all four can be compared at once.
  const listed: (readonly RegistryEntry[])[] = [];
  widgets = createStandIn<WidgetService>({
    listStoreWidgets: (entries) => {
      listed.push(entries);
      return [];
    },
    // Puts the resolved path into its answer, which shows that the channel passed on a working
    // resolver.
    createStorePreview: (entry, resolvePath) => `draft of ${resolvePath(entry)}`,
  });
  const { resourcesFolder } = pages.recording.program;
  await ask('widget:store-list'); // before there is a plugin manager
  // The real functions, pointed at the test's resources folder, so the texts written below are
  // truly parsed.
  registry = {
    readRegistryFile: () => readRegistryFile(resourcesFolder),
    resolveRegistrySourcePath: (entry) => resolveRegistrySourcePath(entry, resourcesFolder),
  };
  const clock = { id: 'clock', type: 'widget', source: { type: 'file', path: 'clock.html' } };
  mkdirSync(path.join(resourcesFolder, 'plugins'), { recursive: true });
  // A text that breaks off, an object where a list belongs, and a list with an entry that has no
  // type, a null and one widget.
  for (const text of ['[{"id":', '{}', JSON.stringify([{ id: 'clipper' }, null, clock])]) {
    writeFileSync(path.join(resourcesFolder, 'plugins', 'registry.json'), text);
    await ask('widget:store-list');
  }
  // The first empty list is from before the registry existed, the next two are from the unusable
  // texts. From the last text only the clock remains.
  expect(listed).toEqual([[], [], [], [clock]]);
  // Relies on the last text written in the loop. The entry's path "clock.html" is resolved against
  // the resources folder.
  expect(await ask('widget:store-preview', 'clock')).toEqual(
    success(`draft of ${path.join(resourcesFolder, 'clock.html')}`),
  );
  // "clipper" is in the registry but is no widget, "gone" isn't there at all, and both get the
  // same answer.
  for (const id of ['clipper', 'gone']) {
    expect(await ask('widget:store-install', id)).toEqual(failure('NOT_FOUND', '商店中没有这个组件'));
  }
});
