import type { SecureContext } from 'node:tls';
import type { PageAction } from '../../../common/pageKeys';
import type { Point, Size } from '../../../common/types/system/window';
import type { Events, Support } from './events';

/** A picture in memory. Operations answer new pictures. */
export interface Picture {
  isEmpty(): boolean;
  getSize(): Size;
  /** Red, green, blue, alpha; four bytes for each pixel, row by row. */
  toBitmap(): Uint8Array;
  toPng(): Uint8Array;
  crop(area: Point & Size): Picture;
  resize(size: Size): Picture;
  /** macOS: one colour that follows the menu bar. Kept as a mark elsewhere. */
  readonly isTemplate: boolean;
  asTemplate(): Picture;
}

export interface Pictures {
  /** PNG or ICO (its largest picture). Empty when the file is missing or is something else. */
  fromFile(path: string): Picture;
  fromPng(bytes: Uint8Array): Picture;
}

export interface Clipboard {
  readText(): Promise<string>;
  writeText(text: string): Promise<void>;
  /** PNG bytes, or nothing when no picture is there. */
  readImage(): Promise<Uint8Array | undefined>;
  writeImage(png: Uint8Array): Promise<void>;
}

export interface NotificationOptions {
  readonly title: string;
  readonly body: string;
  /** Path of a PNG file. */
  readonly icon?: string;
  readonly silent?: boolean;
  readonly onClick?: () => void;
}

export interface Notifications {
  show(notification: NotificationOptions): Promise<Support>;
}

export type MenuItem =
  | { readonly type: 'separator' }
  | {
      readonly type?: 'normal' | 'checkbox';
      readonly label: string;
      /** Shown beside the label. It registers nothing. */
      readonly accelerator?: string;
      readonly enabled?: boolean;
      readonly checked?: boolean;
      readonly click?: () => void;
    }
  | { readonly type: 'submenu'; readonly label: string; readonly items: readonly MenuItem[] }
  /** macOS: an entry that the system itself provides, such as "copy" or "hide". */
  | { readonly type: 'role'; readonly role: string; readonly label?: string; readonly accelerator?: string };

export interface TrayEvents {
  click: [];
  'double-click': [];
}

export interface Tray extends Events<TrayEvents> {
  /** Whether the user sees it at this moment: panels come and go, and some desktops have none. */
  isShown(): Promise<boolean>;
  setMenu(items: readonly MenuItem[]): void;
  setToolTip(text: string): void;
  setIcon(icon: Picture): void;
  destroy(): void;
}

export interface TrayOptions {
  readonly icon: Picture;
  readonly toolTip: string;
  readonly menu: readonly MenuItem[];
}

/** Keys that work everywhere, or in the program's own windows alone where the system has none of the kind. */
export interface GlobalShortcuts {
  /**
   * False when the key is taken or unknown. With a `pageAction`, the program's own windows hear the key among all others, as
   * far as the system allows that, and their pages may act on it at once.
   */
  register(accelerator: string, pressed: () => void, pageAction?: PageAction): Promise<boolean>;
  unregister(accelerator: string): void;
  unregisterAll(): void;
  isRegistered(accelerator: string): boolean;
}

/** Texts under a key that the system's keyring holds. Known once the program is ready. */
export interface SecureStorage {
  isAvailable(): boolean;
  /** Throws when the storage is not available. */
  encrypt(text: string): Uint8Array;
  /** Throws when the bytes are not from this storage. */
  decrypt(bytes: Uint8Array): string;
}

export interface SystemThemeEvents {
  changed: [];
}

/** Where the colours come from; "system" follows the operating system. */
export type ThemeSource = 'system' | 'light' | 'dark';

export interface SystemTheme extends Events<SystemThemeEvents> {
  readonly shouldUseDarkColors: boolean;
  readonly themeSource: ThemeSource;
  /** Says where the user's choice is read. Each page has it from its first picture on. */
  followChoice(read: () => unknown): void;
}

export type SystemSettingsPage = 'startup-apps' | 'store-updates';

/** Hands things over to the operating system. */
export interface SystemHandover {
  /** Opens a web address in the user's browser. Fails when that is not possible. */
  openExternal(url: string): Promise<void>;
  /** Opens a file or folder with its program. Answers the system's error text, or "" when it worked. */
  openPath(path: string): Promise<string>;
  showItemInFolder(path: string): Promise<void>;
  openSettingsPage(page: SystemSettingsPage): Promise<Support>;
}

export interface Network {
  /** Whether the computer has a connection at all. Sends nothing. */
  isConnected(): boolean;
  /**
   * `fetch` through the proxy that the process environment names at the moment of the request. With `redirect: 'follow'` any
   * host can get what is sent, so a password, a key or the user's words go through `fetchAtHome`.
   */
  fetch(
    url: string | URL,
    options: FetchOptions & Required<Pick<RequestInit, 'redirect'>>,
  ): Promise<Response>;
  /** The certificates that `fetch` trusts, for connections that are made without it. */
  getSecureContext(): SecureContext;
}

export interface FetchOptions extends RequestInit {
  /** A server that is silent for five minutes is given up, unless the caller keeps a limit of its own. */
  readonly hasOwnTimeLimit?: boolean;
  /**
   * Reading fails beyond it, counted unpacked. Without it, that is 64 MB; `Infinity` is for callers that count by
   * themselves or write to a file.
   */
  readonly maxBytes?: number;
  /** Connect to these IP addresses and don't resolve the name again. A proxy resolves names by itself. */
  readonly addresses?: readonly string[];
}
