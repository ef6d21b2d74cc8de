/*
 * Registers the channels for clipping pages, managing the clients of the local server and setting
 * up the browser extension. Services are asked for through ClipperSources at each request, since
 * they can appear or go after registration. Clip requests pass the plugin check first, then take
 * missing options from the stored preferences, then go to the clip service. The status request and
 * the extension channels share one remembered folder, which is prepared at the first need.
 * Failures with a meaning of their own are thrown as CodedError, and the entries made by answer
 * turn them into answers.
 */
import type { ClipOptions, ClipResult } from '../../../common/types/plugins/clip';
import type { ClipperStatus } from '../../../common/types/plugins/ingress';
import type { SettingDAO } from '../../dao/SettingDAO';
import type { BrowserExtension } from '../../services/clipper/browserExtension/BrowserExtension';
import type { ClipService } from '../../services/clipper/ClipService';
import { readClipperSettings, saveClipperSettings } from '../../services/clipper/clipperSettings';
import type { IngressService } from '../../services/clipper/ingress/IngressService';
import { getShell } from '../../shell';
import { CodedError } from '../../utils/codedError';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { codedEntries } from '../dataEntries';
import { requireService } from '../failures';
import { registerIpcHandlers } from '../helpers';
import { openPath } from '../openPath';

/**
 * The one method of the plugin manager needed here, so that tests can hand in a small object.
 */
interface PluginStates {
  getPluginStateSnapshot(pluginId: string): { readonly enabled: boolean } | null;
}

/** The services, as far as they exist when a request comes. */
interface ClipperSources {
  getIngress(): IngressService | undefined;
  getClipService(): ClipService | undefined;
  getPluginManager(): PluginStates | undefined;
  getSettingDAO(): SettingDAO | undefined;
  getBrowserExtension(): BrowserExtension | undefined;
}

const answer = codedEntries('Clipper');

/** Clipping web pages, in the program and from a browser. Every failure carries a code. */
export function registerClipperHandlers(sources: ClipperSources): void {
  // Created once and handed to both users. A second call would make a second memory and prepare
  // the folder again.
  const getExtensionFolder = rememberExtensionFolder(sources);
  registerIpcHandlers([
    answer('clipper:status', () => describe(sources, getExtensionFolder)),
    answer('clipper:save-settings', (_sender, patch) =>
      saveClipperSettings(requireService(sources.getSettingDAO()), patch ?? {}),
    ),
    answer('clipper:clip-url', (_sender, url, options) => clip(sources, url, options ?? {})),
  ]);
  registerClients(sources);
  registerExtension(sources, getExtensionFolder);
}

/**
 * Stands in for the status of a missing server, with the same fields.
 */
const STOPPED = { running: false, port: null, pairing: null, clients: [] } as const;

/**
 * A missing server, plugin manager or extension still gives a full status. The preferences have no
 * such fallback and need the SettingDAO.
 */
function describe(sources: ClipperSources, getExtensionFolder: () => string): ClipperStatus {
  return {
    extensionDir: sources.getBrowserExtension() ? getExtensionFolder() : '',
    ...(sources.getIngress()?.status() ?? STOPPED),
    pluginEnabled: isPluginEnabled(sources),
    settings: readClipperSettings(requireService(sources.getSettingDAO())),
  };
}

function isPluginEnabled(sources: ClipperSources): boolean {
  // Comparing with true turns a missing manager and an unknown plugin, which both give undefined,
  // into false.
  return sources.getPluginManager()?.getPluginStateSnapshot('web-clipper')?.enabled === true;
}

/** What the options leave open follows the preferences. */
async function clip(sources: ClipperSources, url: string, options: ClipOptions): Promise<ClipResult> {
  if (!isPluginEnabled(sources)) {
    throw new CodedError('PLUGIN_DISABLED', '请先在插件中心启用“网页剪藏”插件');
  }
  const preferences = readClipperSettings(requireService(sources.getSettingDAO()));
  // Only an undefined or null option falls back to its preference, so an explicit false wins over
  // a stored true. Any kind but 'bookmark' becomes 'article'. The default tags are not filled in
  // here: without tags the service gets an empty list.
  return requireService(sources.getClipService()).clipUrl(url, {
    kind: options.kind === 'bookmark' ? 'bookmark' : 'article',
    target: { tags: options.tags ?? [] },
    aiSummary: options.aiSummary ?? preferences.aiSummary,
    aiTags: options.aiTags ?? preferences.aiTags,
    createTodo: options.createTodo ?? preferences.createTodo,
    allowDuplicate: Boolean(options.allowDuplicate),
    source: 'app',
  });
}

/** The programs that may hand in clips. */
function registerClients({ getIngress }: ClipperSources): void {
  registerIpcHandlers([
    answer('clipper:create-pairing-code', () => {
      const ingress = getIngress();
      // A missing server gives undefined here and is refused like one that exists but does not
      // run.
      if (!ingress?.status().running) {
        throw new CodedError('NOT_RUNNING', '本地接收服务未启动（端口 47831–47835 可能都被占用）');
      }
      return ingress.createPairingCode();
    }),
    answer('clipper:issue-token', (_sender, name) => {
      const ingress = getIngress();
      const { running, port } = ingress?.status() ?? STOPPED;
      // The port is checked as well, because it goes into the answer and a client can't connect
      // without it.
      if (!ingress || !running || port === null) throw new CodedError('NOT_RUNNING', '本地接收服务未启动');
      // An empty name gets the standard one too, which ?? would not do.
      return { ...ingress.issueToken(name || 'MCP 客户端'), port };
    }),
    answer('clipper:revoke-client', (_sender, clientId) => getIngress()?.revokeClient(clientId) ?? false),
  ]);
}

/** Preparing the folder copies files, so it happens once in a run, when somebody first needs it. */
function rememberExtensionFolder({ getBrowserExtension }: ClipperSources): () => string {
  let folder: string | undefined;
  return () => {
    // The folder is set after prepareExtensionDir has returned. If that throws, nothing is
    // remembered and the next request tries again.
    folder ??= requireService(getBrowserExtension()).prepareExtensionDir(
      getUserDataPath(),
      getShell().program.version,
    );
    return folder;
  };
}

function registerExtension({ getBrowserExtension }: ClipperSources, getExtensionFolder: () => string): void {
  const { clipboard } = getShell();
  // Browsers are detected anew for each request, so one installed meanwhile is found.
  const detectBrowsers = () => requireService(getBrowserExtension()).detectBrowsers();

  registerIpcHandlers([
    answer('clipper:list-browsers', () => detectBrowsers().map(({ id, name, url }) => ({ id, name, url }))),
    answer('clipper:open-browser-extensions', async (_sender, browserId) => {
      // The page sends just an id. The full entry, with its launch command, is looked up here and
      // never taken from the page.
      const browser = detectBrowsers().find(({ id }) => id === browserId);
      if (!browser) throw new CodedError('NOT_FOUND', '没有找到这个浏览器');
      // Prepared before the clipboard and the browser are touched, so a failure here leaves both
      // as they were.
      const extensionDir = getExtensionFolder();
      // Ready to be pasted into the browser's folder dialog.
      await clipboard.writeText(extensionDir);
      await requireService(getBrowserExtension()).openExtensionsPage(browser);
      return { url: browser.url, extensionDir };
    }),
    answer('clipper:copy-extension-path', async () => {
      const folder = getExtensionFolder();
      await clipboard.writeText(folder);
      return folder;
    }),
    answer('clipper:open-extension-folder', async () => {
      const folder = getExtensionFolder();
      // openPath throws when the system can't open the folder, so the path is answered only on
      // success.
      await openPath(folder);
      return folder;
    }),
  ]);
}
