/*
 * Turns the options of the app's dialogs into requests that any dialog program understands, and
 * its answers back into results. Each call first finds the native handle of the window it belongs
 * to, then looks for a program that fits the platform and environment, and only then asks. Paths
 * pass through `choose`, boxes through `toMessageRequest`. A cancelled dialog is an ordinary
 * result, whereas one that cannot be shown rejects, except in `showErrorBox`.
 */
import { existsSync, statSync } from 'node:fs';
import path from 'node:path';
import { cutText } from '../../../../common/cutText';
import type {
  Dialogs,
  FileFilter,
  MessageBoxOptions,
  OpenDialogOptions,
  SaveDialogOptions,
} from '../../types/dialogs';
import type { DesktopWindow } from '../../types/windows';
import { SystemFolders } from '../program/SystemFolders';
import type { ChooseRequest, MessageRequest } from './DialogProgram';
import { findDialogProgram } from './findDialogProgram';

type NativeHandle = number | undefined;

interface SystemDialogsOptions {
  /** Whose a dialog is when it is asked for without a window. */
  readonly getFocused?: () => DesktopWindow | undefined;
  /** X11: the window that a dialog keeps waiting. */
  readonly getNativeHandle?: (window: DesktopWindow) => NativeHandle | Promise<NativeHandle>;
  /** X11: ties a dialog of this process to the window, where it doesn't do that by itself. */
  readonly keepDialog?: (window: DesktopWindow, processId: number) => void;
  /**
   * This and `env` default to those of the running process; tests pass their own.
   */
  readonly platform?: NodeJS.Platform;
  readonly env?: NodeJS.ProcessEnv;
}

/** The dialogs that the system's own programs draw. */
export class SystemDialogs implements Dialogs {
  private readonly getFocused: SystemDialogsOptions['getFocused'];
  private readonly getNativeHandle: NonNullable<SystemDialogsOptions['getNativeHandle']>;
  private readonly keepDialog: SystemDialogsOptions['keepDialog'];
  private readonly platform: NodeJS.Platform;
  private readonly env: NodeJS.ProcessEnv;

  constructor(options: SystemDialogsOptions = {}) {
    this.getFocused = options.getFocused;
    this.getNativeHandle = options.getNativeHandle ?? (() => undefined);
    this.keepDialog = options.keepDialog;
    this.platform = options.platform ?? process.platform;
    this.env = options.env ?? process.env;
  }

  /**
   * The default is evaluated at the call, before anything is awaited, so a later change of focus
   * doesn't move the dialog to another window. Passing undefined also selects the focused window.
   */
  async showOpenDialog(options: OpenDialogOptions, window = this.getFocused?.()) {
    const properties = options.properties ?? [];
    // If both are asked for, `openDirectory` wins over `openFile`.
    const filePaths = await this.choose(options, window, {
      kind: properties.includes('openDirectory') ? 'folder' : 'open',
      isMultiple: properties.includes('multiSelections'),
    });
    return { canceled: filePaths.length === 0, filePaths };
  }

  async showSaveDialog(options: SaveDialogOptions, window = this.getFocused?.()) {
    // An empty list leaves `filePath` undefined, which means cancelled.
    const [filePath] = await this.choose(options, window, { kind: 'save', isMultiple: false });
    return filePath === undefined ? { canceled: true } : { canceled: false, filePath };
  }

  async showMessageBox(options: MessageBoxOptions, window = this.getFocused?.()) {
    const request = toMessageRequest(options, await this.findParent(window));
    const program = await findDialogProgram(this.platform, this.env);
    // A box closed without a button counts as `cancelId`, so the caller always gets a number.
    return { response: (await program.ask(request)) ?? request.cancelId };
  }

  /**
   * Does not reject when no dialog can be shown: the text goes to the terminal instead. Callers
   * use it to report failures and need no handling of their own.
   */
  async showErrorBox(title: string, content: string): Promise<void> {
    try {
      await this.showMessageBox({ type: 'error', title, message: content });
    } catch {
      process.stderr.write(`${title}\n${content}\n`);
    }
  }

  private async choose(
    options: SaveDialogOptions,
    window: DesktopWindow | undefined,
    kind: Pick<ChooseRequest, 'kind' | 'isMultiple'>,
  ): Promise<readonly string[]> {
    const { title, buttonLabel, defaultPath = '' } = options;
    const filters: readonly FileFilter[] = options.filters ?? [];
    const parent = await this.findParent(window);
    const program = await findDialogProgram(this.platform, this.env);
    return program.choose({
      ...kind,
      ...this.findStart(defaultPath),
      title,
      buttonLabel,
      filters,
      parent,
      // Does nothing when the dialog has no window or no `keepDialog` was given.
      keepInFront: (processId) => window && this.keepDialog?.(window, processId),
    });
  }

  private async findParent(window: DesktopWindow | undefined): Promise<NativeHandle> {
    // Without a window there is no handle to ask for, and the dialog stands alone.
    return window && this.getNativeHandle(window);
  }

  /** A name alone belongs to the user's documents, not to the folder that the program was started in. */
  private findStart(defaultPath: string): Pick<ChooseRequest, 'folder' | 'name'> {
    const folders = new SystemFolders({ platform: this.platform, env: this.env, argv: [] });
    const documents = folders.getPath('documents');
    // An absolute `defaultPath` replaces the base, and an empty one leaves the base itself. With
    // an existing documents folder /home/u/Documents, a.md becomes /home/u/Documents/a.md.
    const start = path.resolve(existsSync(documents) ? documents : folders.getPath('home'), defaultPath);
    // A file about to be saved often doesn't exist yet; that gives undefined instead of an error,
    // and the path is split into folder and name.
    const isFolder = statSync(start, { throwIfNoEntry: false })?.isDirectory();
    return isFolder
      ? { folder: start, name: '' }
      : { folder: path.dirname(start), name: path.basename(start) };
  }
}

function toMessageRequest(options: MessageBoxOptions, parent: NativeHandle): MessageRequest {
  // A `defaultId` without a button, such as 5 among two, falls back to 0. A given `cancelId` is
  // not checked and may lie outside the buttons, which lets a caller recognise a closed box.
  const { type = 'none', title, message, detail, buttons = [], defaultId = 0 } = options;
  return {
    type,
    title,
    // Some dialog programs take it as an argument, and the system allows none of more than 128 KB.
    text: cutText(detail ? `${message}\n\n${detail}` : message, 5000),
    buttons,
    defaultId: defaultId in buttons ? defaultId : 0,
    cancelId: options.cancelId ?? findCancelButton(buttons),
    parent,
  };
}

/** Closing a box must not do what it asks about. */
function findCancelButton(buttons: readonly string[]): number {
  // The whole label has to match, in upper or lower case: No does, Not now doesn't. Otherwise the
  // last button is taken, and 0 when there are none.
  const named = buttons.findIndex((label) => /^(cancel|no|取消|否)$/i.test(label));
  return named >= 0 ? named : Math.max(buttons.length - 1, 0);
}
