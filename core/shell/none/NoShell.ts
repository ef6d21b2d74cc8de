/*
 * Fills the `Shell` interface for a process without a screen, with fixed answers, calls that do
 * nothing, and failures that share one message. Failures take two forms: `fail` throws at the
 * call, `reject` hands back a rejected promise where the caller awaits one. The event emitters are
 * real, so listeners can be added as usual, though this class emits nothing itself.
 */
import { EventEmitter } from 'node:events';
import { SystemNetwork } from '../desktop/Network';
import type { ProgramEvents, Shell, SystemThemeEvents, WindowListEvents } from '../types';

function fail(): never {
  throw new Error('This process runs without a desktop');
}

/**
 * Being async turns the throw into a rejection, so a caller's `catch` on the promise sees it.
 */
const reject = async (): Promise<never> => fail();

/**
 * For processes without a desktop, such as the stand-alone MCP server: questions are answered truthfully, channels
 * are registered for nobody, and what needs a screen fails.
 */
export class NoShell implements Shell {
  readonly isPresent = false;

  /**
   * `Object.assign` returns the emitter itself, so events and plain members sit on one object.
   */
  readonly program: Shell['program'] = Object.assign(new EventEmitter<ProgramEvents>(), {
    isPackaged: true,
    version: '',
    platform: process.platform,
    executable: process.execPath,
    programFolder: '',
    resourcesFolder: '',
    isStorePackage: false,
    isQuiting: false,
    // Resolves without waiting for anything, so code that awaits readiness simply goes on.
    whenReady: async () => {},
    isReady: () => true,
    getLocale: () => '',
    getPath: fail,
    makeTemporaryFolder: reject,
    requestSingleInstanceLock: reject,
    // Ends the process at once; asynchronous work still pending is dropped.
    quit: () => process.exit(),
    relaunch: fail,
    getLoginItem: async () => ({ openAtLogin: false }),
    setLoginItem: reject,
    setUserModelId: () => {},
    showInDock: () => {},
  });

  readonly windows: Shell['windows'] = Object.assign(new EventEmitter<WindowListEvents>(), {
    create: fail,
    getAll: () => [],
    getById: () => undefined,
    getFocused: () => undefined,
    getAbilities: reject,
  });

  readonly screen: Shell['screen'] = {
    getDisplays: () => [],
    getPrimaryDisplay: fail,
    getDisplayNearest: fail,
    getDisplayMatching: fail,
    bringIntoView: fail,
    getPointer: reject,
  };

  readonly dialogs: Shell['dialogs'] = {
    showOpenDialog: reject,
    showSaveDialog: reject,
    showMessageBox: reject,
    // Does not reject like its neighbours: the text goes to standard error, which keeps standard
    // output free.
    showErrorBox: async (title, content) => console.error(`${title}\n${content}`),
  };

  readonly clipboard: Shell['clipboard'] = {
    readText: reject,
    writeText: reject,
    readImage: reject,
    writeImage: reject,
  };

  readonly notifications: Shell['notifications'] = { show: async () => 'unsupported' };

  readonly shortcuts: Shell['shortcuts'] = {
    register: async () => false,
    unregister: () => {},
    unregisterAll: () => {},
    isRegistered: () => false,
  };

  /**
   * Ask `isAvailable` first, since both other calls throw.
   */
  readonly secureStorage: Shell['secureStorage'] = { isAvailable: () => false, encrypt: fail, decrypt: fail };

  readonly theme: Shell['theme'] = Object.assign(new EventEmitter<SystemThemeEvents>(), {
    shouldUseDarkColors: false,
    themeSource: 'system' as const,
    followChoice: () => {},
  });

  readonly system: Shell['system'] = {
    openExternal: reject,
    // The failure arrives as the resolved text, not as a rejection, so a caller has to look at the
    // result.
    openPath: async () => 'This process runs without a desktop',
    showItemInFolder: reject,
    openSettingsPage: async () => 'unsupported',
  };

  readonly network: Shell['network'] = new SystemNetwork();
  readonly pictures: Shell['pictures'] = { fromFile: fail, fromPng: fail };
  readonly channels: Shell['channels'] = { handle: () => {}, removeHandler: () => {}, listen: () => {} };
  readonly addresses: Shell['addresses'] = {
    setHandler: () => {},
    setHeaderHook: () => {},
    fetchFile: reject,
  };
  readonly printer: Shell['printer'] = { toPdf: reject, toPng: reject };

  createTray = reject;
  setApplicationMenu(): void {}
}
