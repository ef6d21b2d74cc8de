import { EventEmitter } from 'node:events';
import { mkdtemp } from 'node:fs/promises';
import os from 'node:os';
import path from 'node:path';
import { createSecureContext } from 'node:tls';
import { makeCancellable } from '../cancellable';
import { DesktopShell } from '../desktop/DesktopShell';
import { SystemPictures } from '../desktop/pictures/Pictures';
import { ALL_ABILITIES } from '../thread/abilities';
import type {
  Dialogs,
  MessageBoxOptions,
  OpenDialogOptions,
  PathName,
  Program,
  ProgramEvents,
  SaveDialogOptions,
} from '../types';
import { RecordingChannels } from './RecordingChannels';
import { RecordingPages } from './RecordingPages';
import { ONE_DISPLAY, RecordingThread } from './RecordingThread';

/** Answers in the order in which they were scripted; a dialog without one is cancelled. */
export class ScriptedDialogs implements Dialogs {
  readonly shown: (OpenDialogOptions | SaveDialogOptions | MessageBoxOptions)[] = [];
  readonly errors: { readonly title: string; readonly content: string }[] = [];
  readonly openAnswers: (readonly string[])[] = [];
  readonly saveAnswers: string[] = [];
  readonly buttonAnswers: number[] = [];

  async showOpenDialog(options: OpenDialogOptions) {
    this.shown.push(options);
    const filePaths = this.openAnswers.shift();
    return { canceled: !filePaths, filePaths: filePaths ?? [] };
  }

  async showSaveDialog(options: SaveDialogOptions) {
    this.shown.push(options);
    const filePath = this.saveAnswers.shift();
    return { canceled: filePath === undefined, filePath };
  }

  async showMessageBox(options: MessageBoxOptions) {
    this.shown.push(options);
    return { response: this.buttonAnswers.shift() ?? options.cancelId ?? 0 };
  }

  async showErrorBox(title: string, content: string) {
    this.errors.push({ title, content });
  }
}

/** The program as a test wants it: its folders lie where the test says. */
export class RecordingProgram extends EventEmitter<ProgramEvents> implements Program {
  isPackaged = true;
  version = '1.0.0';
  platform = process.platform;
  isStorePackage = false;
  isQuiting = false;
  locale = 'zh-CN';
  openAtLogin = false;
  quits = 0;
  relaunches = 0;
  readonly executable = process.execPath;

  constructor(private readonly folder: string) {
    super();
  }

  get programFolder(): string {
    return this.folder;
  }

  get resourcesFolder(): string {
    return this.folder;
  }

  async whenReady(): Promise<void> {}

  isReady(): boolean {
    return true;
  }

  getLocale(): string {
    return this.locale;
  }

  getPath(name: PathName): string {
    return name === 'userData' ? this.folder : path.join(this.folder, name);
  }

  makeTemporaryFolder(prefix: string): Promise<string> {
    return mkdtemp(path.join(os.tmpdir(), prefix));
  }

  async requestSingleInstanceLock(): Promise<boolean> {
    return true;
  }

  /** Counts only the quits that nobody refused. */
  quit(): void {
    const event = makeCancellable();
    this.emit('before-quit', event);
    if (!event.defaultPrevented) this.quits++;
  }

  relaunch(): void {
    this.relaunches++;
  }

  async getLoginItem() {
    return { openAtLogin: this.openAtLogin };
  }

  async setLoginItem({ openAtLogin }: { readonly openAtLogin: boolean }) {
    this.openAtLogin = openAtLogin;
  }

  setUserModelId(): void {}
  showInDock(): void {}
}

/** The test's hands and eyes beside the shell itself. */
export interface RecordingShell {
  readonly shell: DesktopShell;
  readonly program: RecordingProgram;
  readonly desktop: RecordingThread;
  readonly pages: RecordingPages;
  readonly dialogs: ScriptedDialogs;
  readonly channels: RecordingChannels;
  /** Addresses, paths and settings pages that were handed to the system. */
  readonly opened: string[];
}

/**
 * A shell for tests. It behaves like the real one, up to the point where a screen would be needed: there it records
 * what was asked and does it in memory. What a window is told takes effect after the current turn of the event loop.
 */
export function createRecordingShell(userDataFolder: string, abilities = ALL_ABILITIES): RecordingShell {
  const program = new RecordingProgram(userDataFolder);
  const desktop = new RecordingThread((event, payload) => shell.hear(event, payload));
  const pages = new RecordingPages();
  const dialogs = new ScriptedDialogs();
  const channels = new RecordingChannels((id) => shell.windows.getById(id));
  const opened: string[] = [];
  const shell = new DesktopShell({
    program,
    thread: desktop,
    server: pages,
    channels,
    dialogs,
    pictures: new SystemPictures(),
    network: {
      isConnected: () => true,
      fetch: async (url, options) => fetch(url, options),
      getSecureContext: createSecureContext,
    },
    printer: {
      toPdf: async (html) => ({ file: new TextEncoder().encode(`pdf of ${html}`), missingPictures: 0 }),
      toPng: async (html) => ({ file: new TextEncoder().encode(`png of ${html}`), missingPictures: 0 }),
    },
    system: {
      openExternal: async (url) => void opened.push(url),
      openPath: async (target) => {
        opened.push(target);
        return '';
      },
      showItemInFolder: async (target) => void opened.push(target),
      openSettingsPage: async (page) => {
        opened.push(page);
        return 'done';
      },
    },
    lastWindowClosed: () => program.emit('window-all-closed'),
  });
  shell.started({ mode: 'windows', abilities, displays: [ONE_DISPLAY] });
  return { shell, program, desktop, pages, dialogs, channels, opened };
}
