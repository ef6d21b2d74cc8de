import { beforeEach, expect, it, vi } from 'vitest';
import type { RequestChannel } from '../../../common/bridge';
import { success } from '../../../common/testAnswers';
import type { IngressStatus } from '../../../common/types/plugins/ingress';
import { SettingDAO } from '../../dao/SettingDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import type { BrowserExtension } from '../../services/clipper/browserExtension/BrowserExtension';
import type { ClipService } from '../../services/clipper/ClipService';
import type { IngressService } from '../../services/clipper/ingress/IngressService';
import { createStandIn } from '../../services/testStandIn';
import { CodedError } from '../../utils/codedError';
import { useTestPages } from '../testPages';
import { registerClipperHandlers } from './clipperHandlers';

const manager = useTestDatabase();
const BROWSER = { id: 'brave', name: 'Brave', url: 'brave://extensions', launch: '/usr/bin/brave-browser' };
const STATUS: IngressStatus = {
  running: true,
  port: 47831,
  pairing: null,
  clients: [{ id: 'c', name: '手机', createdAt: 1, lastUsedAt: null }],
};

let settings: SettingDAO;
let ingress: IngressService | undefined;
let clipService: ClipService | undefined;
let isPluginEnabled: boolean;
let extension: BrowserExtension | undefined;
const pages = useTestPages(() =>
  registerClipperHandlers({
    // Each getter reads its variable when a request comes. Passing the values themselves would
    // freeze them at registration.
    getIngress: () => ingress,
    getClipService: () => clipService,
    getPluginManager: () => ({
      // Any other plugin id gives null, so asking for the wrong one would show up as a plugin that
      // is off.
      getPluginStateSnapshot: (id) => (id === 'web-clipper' ? { enabled: isPluginEnabled } : null),
    }),
    getSettingDAO: () => settings,
    getBrowserExtension: () => extension,
  }),
);
const { ask } = pages;

beforeEach(() => {
  settings = new SettingDAO(manager);
  // createPairingCode is left out on purpose of the table below, which expects the bare answer
  // ['createPairingCode'].
  ingress = createStandIn<IngressService>({
    status: () => STATUS,
    issueToken: (name) => ({ token: `token of ${name}`, clientId: 'c' }),
    revokeClient: (id) => id === 'c',
  });
  clipService = createStandIn<ClipService>();
  isPluginEnabled = true;
  extension = createStandIn<BrowserExtension>({
    prepareExtensionDir: vi.fn((folder, version) => `${folder}/extension ${version}`),
    // The entry includes launch, which the page must not get to see in the list of browsers.
    detectBrowsers: () => [BROWSER],
    openExtensionsPage: vi.fn(),
  });
});

/**
 * Unlike the shared helper of other tests, this one includes the code that clipper failures carry.
 */
const failure = (code: string, error: string) => ({ success: false, error, code });
/**
 * What the preferences are while nothing is stored.
 */
const DEFAULTS = { defaultTags: ['剪藏'], aiSummary: false, aiTags: true, createTodo: false };

it('reports the server, the plugin, the extension and the preferences', async () => {
  const extensionDir = `${pages.folder}/extension 1.0.0`;
  expect(await ask('clipper:status')).toEqual(
    success({ ...STATUS, extensionDir, pluginEnabled: true, settings: DEFAULTS }),
  );
  // Without a server the status still answers, with empty values in place of those in STATUS.
  ingress = undefined;
  isPluginEnabled = false;
  const stopped = { running: false, port: null, pairing: null, clients: [] };
  expect(await ask('clipper:status')).toEqual(
    success({ ...stopped, extensionDir, pluginEnabled: false, settings: DEFAULTS }),
  );
  // Two status requests, one preparation: the folder is remembered after the first.
  expect(extension?.prepareExtensionDir).toHaveBeenCalledTimes(1);
});

// The earlier category joins the standard tag. 'default' adds nothing, and a category equal to the
// standard tag is not doubled.
it.each([
  ['读书', ['剪藏', '读书']],
  ['default', ['剪藏']],
  ['剪藏', ['剪藏']],
])('takes the earlier category %s over as tags until some are chosen', async (category, defaultTags) => {
  settings.set('clipper_default_category', category);
  // Saving without a patch stores no tags, so the category still counts here.
  expect(await ask('clipper:save-settings')).toEqual(success({ ...DEFAULTS, defaultTags }));
  // Empty text is a choice as well: from now on there are no tags, and the category no longer
  // fills in.
  expect(await ask('clipper:save-settings', { defaultTags: '' })).toEqual(
    success({ ...DEFAULTS, defaultTags: [] }),
  );
});

// Tags come as text or as a list. Both kinds of comma separate them, spaces around them go, empty
// ones are dropped, and of twelve just the first ten stay.
it.each<[unknown, string, unknown]>([
  ['甲，乙, 丙,', '甲,乙,丙', ['甲', '乙', '丙']],
  [['甲', ' 乙 '], '甲,乙', ['甲', '乙']],
  ['1,2,3,4,5,6,7,8,9,10,11,12', '1,2,3,4,5,6,7,8,9,10', { length: 10 }],
  ['', '', []],
])('stores the tags %j as %s', async (tags, text, list) => {
  expect(await ask('clipper:save-settings', { defaultTags: tags })).toMatchObject({
    data: { defaultTags: list },
  });
  expect(settings.get('clipper_default_tags')).toMatchObject({
    value: text,
    description: '剪藏：defaultTags',
  });
});

it('stores only the preferences that the patch names', async () => {
  // Every object inherits a property called constructor, so a careless lookup of the patch's names
  // could take it for a preference.
  await ask('clipper:save-settings', { aiTags: false, constructor: 'x' });
  expect(await ask('clipper:save-settings', { createTodo: true })).toEqual(
    success({ ...DEFAULTS, aiTags: false, createTodo: true }),
  );
  // The descriptions contain the searched word, so the result shows that two keys were written,
  // without the defaults or the unknown name.
  expect(Object.keys(settings.search('剪藏'))).toEqual(['clipper_ai_tags', 'clipper_create_todo']);
});

it.each<[RequestChannel, unknown[], unknown]>([
  ['clipper:create-pairing-code', [], success(['createPairingCode'])],
  ['clipper:issue-token', ['编辑器'], success({ token: 'token of 编辑器', clientId: 'c', port: 47831 })],
  ['clipper:issue-token', [], success({ token: 'token of MCP 客户端', clientId: 'c', port: 47831 })],
  ['clipper:revoke-client', ['c'], success(true)],
  ['clipper:revoke-client', ['d'], success(false)],
])('%s %j answers', async (channel, args, answer) => {
  expect(await ask(channel, ...args)).toEqual(answer);
});

// A server can be missing, or exist without having found a port. Both have to be refused.
it.each([
  ['there is no server', undefined],
  [
    'all ports are taken',
    createStandIn<IngressService>({ status: () => ({ ...STATUS, running: false, port: null }) }),
  ],
])('connects nobody while %s', async (_reason, server) => {
  ingress = server;
  expect(await ask('clipper:create-pairing-code')).toEqual(
    failure('NOT_RUNNING', '本地接收服务未启动（端口 47831–47835 可能都被占用）'),
  );
  expect(await ask('clipper:issue-token')).toEqual(failure('NOT_RUNNING', '本地接收服务未启动'));
});

it('clips as the options say, and otherwise as the preferences do', async () => {
  const url = 'https://example.org';
  const clip = { kind: 'article', target: { tags: [] }, allowDuplicate: false, source: 'app' };
  // defaultTags is taken out because the clip service gets its tags in target, and there the list
  // stays empty when the options name none.
  const { defaultTags, ...preferences } = DEFAULTS;
  expect(await ask('clipper:clip-url', url)).toEqual(success(['clipUrl', url, { ...clip, ...preferences }]));

  const options = {
    kind: 'bookmark',
    aiSummary: true,
    aiTags: false,
    createTodo: true,
    allowDuplicate: true,
  };
  // Here each option differs from its preference or fallback, so a value that was not passed on
  // would be noticed.
  expect(await ask('clipper:clip-url', url, { ...options, tags: ['a'] })).toEqual(
    success(['clipUrl', url, { ...clip, ...options, target: { tags: ['a'] } }]),
  );
});

it('clips nothing while the plugin is off, and passes on why a clip fails', async () => {
  const clipUrl = vi.fn(async () => {
    throw new CodedError('FETCH_FAILED', '网页打不开');
  });
  clipService = createStandIn({ clipUrl });
  expect(await ask('clipper:clip-url', 'https://example.org')).toEqual(failure('FETCH_FAILED', '网页打不开'));
  isPluginEnabled = false;
  expect(await ask('clipper:clip-url', 'https://example.org')).toEqual(
    failure('PLUGIN_DISABLED', '请先在插件中心启用“网页剪藏”插件'),
  );
  // The count stays at one, so the second request was refused before it reached the clip service.
  expect(clipUrl).toHaveBeenCalledTimes(1);
});

it('guides the user to the extension', async () => {
  const { desktop, opened, shell } = pages.recording;
  const folder = `${pages.folder}/extension 1.0.0`;
  const { launch, ...shown } = BROWSER;
  expect(await ask('clipper:list-browsers')).toEqual(success([shown]));
  expect(await ask('clipper:open-browser-extensions', 'chrome')).toEqual(
    failure('NOT_FOUND', '没有找到这个浏览器'),
  );
  // An unknown browser fails before the clipboard is touched, so what the user had copied stays.
  expect(desktop.clipboardText).toBe('');
  expect(await ask('clipper:open-browser-extensions', 'brave')).toEqual(
    success({ url: BROWSER.url, extensionDir: folder }),
  );
  expect(extension?.openExtensionsPage).toHaveBeenCalledWith(BROWSER);
  expect(desktop.clipboardText).toBe(folder);

  // Emptied first, so that the next check can't pass on the text left by the request before.
  desktop.clipboardText = '';
  expect(await ask('clipper:copy-extension-path')).toEqual(success(folder));
  expect(desktop.clipboardText).toBe(folder);

  expect(await ask('clipper:open-extension-folder')).toEqual(success(folder));
  expect(opened).toEqual([folder]);
  // The system reports failure as a text, not by rejecting. The text becomes the error, under the
  // general code ERROR.
  vi.spyOn(shell.system, 'openPath').mockResolvedValue('没有这个文件夹');
  expect(await ask('clipper:open-extension-folder')).toEqual(failure('ERROR', '没有这个文件夹'));
});
