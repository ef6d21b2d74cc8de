import type { FileFilter, MessageBoxOptions } from '../../types/dialogs';

export interface ChooseRequest {
  readonly kind: 'open' | 'save' | 'folder';
  readonly isMultiple: boolean;
  readonly title?: string;
  readonly buttonLabel?: string;
  /** Absolute: where the dialog starts. */
  readonly folder: string;
  /** What is selected or proposed there; may be empty. */
  readonly name: string;
  readonly filters: readonly FileFilter[];
  /** The native window that waits for the answer. */
  readonly parent?: number;
  /** Takes the process of a dialog that doesn't heed `parent`. */
  readonly keepInFront?: (processId: number) => void;
}

export interface MessageRequest {
  readonly type: NonNullable<MessageBoxOptions['type']>;
  readonly title?: string;
  readonly text: string;
  /** Without any, the system's own "OK". */
  readonly buttons: readonly string[];
  readonly defaultId: number;
  readonly cancelId: number;
  readonly parent?: number;
}

/** One of the programs that can show a dialog. */
export interface DialogProgram {
  /** The chosen paths; none when the user cancelled. */
  choose(request: ChooseRequest): Promise<readonly string[]>;
  /** The index of the pressed button; undefined when the box was closed without one. */
  ask(request: MessageRequest): Promise<number | undefined>;
}

/** A folder ends with a slash; without it some programs would select the folder and show what it stands in. */
export function joinStart({ folder, name }: ChooseRequest): string {
  return `${folder.replace(/\/$/, '')}/${name}`;
}

/** Some programs always give Enter to the first button: the order in which they get them. */
export function putDefaultFirst({ buttons, defaultId }: MessageRequest): readonly number[] {
  const others = [...buttons.keys()].filter((index) => index !== defaultId);
  return [defaultId, ...others];
}
