import type { Cancellable, Events } from './events';

export type PathName =
  'home' | 'appData' | 'userData' | 'temp' | 'desktop' | 'documents' | 'downloads' | 'pictures' | 'logs';

export interface ProgramEvents {
  /** Fired at each request to quit; refusing it keeps the program running. */
  'before-quit': [event: Cancellable];
  /**
   * Somebody waits for the program to end: the system at the end of a session, or a further start. Comes before a request to
   * quit or during its work.
   */
  'end-awaited': [];
  'window-all-closed': [];
  /** macOS: the Dock icon was clicked. */
  activate: [];
  /** Another start of the program: its arguments and its working folder. It has ended by now. */
  'second-instance': [args: readonly string[], folder: string];
  /** Windows: the clock was set, or the computer has come into another time zone. */
  'clock-changed': [];
  /** macOS: a file was opened with the program. Can come before it is ready. */
  'open-file': [event: Cancellable, path: string];
}

/** The program as the operating system sees it: identity, folders and life cycle. */
export interface Program extends Events<ProgramEvents> {
  /** False in development only. */
  readonly isPackaged: boolean;
  readonly version: string;
  readonly platform: NodeJS.Platform;
  readonly executable: string;
  /** Holds the program's built parts. */
  readonly programFolder: string;
  /** Holds icons, models, example plugins and the environment file. */
  readonly resourcesFolder: string;
  /** Distributed by the Microsoft Store. */
  readonly isStorePackage: boolean;

  /** Anyone may set it; the main window's close handler reads it. */
  isQuiting: boolean;

  whenReady(): Promise<void>;
  isReady(): boolean;
  /** The user's locale such as "zh-CN"; "" when the system does not tell. */
  getLocale(): string;
  /** Asked anew at each call: `--user-data-dir` moves the user-data folder. */
  getPath(name: PathName): string;
  /** A fresh folder that only this user can read. The caller removes it. */
  makeTemporaryFolder(prefix: string): Promise<string>;

  /** False when another instance runs with the same data; that one has then heard of this start. */
  requestSingleInstanceLock(): Promise<boolean>;
  /** Asks `before-quit` and, unless refused, ends the program. */
  quit(): void;
  /** A new instance starts and this one ends at once, without the quit sequence. */
  relaunch(): void;

  getLoginItem(): Promise<{ readonly openAtLogin: boolean }>;
  setLoginItem(item: { readonly openAtLogin: boolean }): Promise<void>;

  /** Windows: the identity under which notifications appear. Harmless elsewhere. */
  setUserModelId(id: string): void;
  /** macOS: the Dock always shows the program. Harmless elsewhere. */
  showInDock(): void;
}
