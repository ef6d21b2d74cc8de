export interface FileFilter {
  readonly name: string;
  /** Without a dot; "*" for all. */
  readonly extensions: readonly string[];
}

export interface SaveDialogOptions {
  readonly title?: string;
  readonly defaultPath?: string;
  readonly buttonLabel?: string;
  readonly filters?: readonly FileFilter[];
}

export interface OpenDialogOptions extends SaveDialogOptions {
  /** `createDirectory`: the dialog of a folder offers to make a new one. */
  readonly properties?: readonly ('openFile' | 'openDirectory' | 'multiSelections' | 'createDirectory')[];
}

export interface OpenDialogAnswer {
  readonly canceled: boolean;
  readonly filePaths: readonly string[];
}

export interface SaveDialogAnswer {
  readonly canceled: boolean;
  readonly filePath?: string;
}

export interface MessageBoxOptions {
  readonly type?: 'none' | 'info' | 'error' | 'question' | 'warning';
  readonly title?: string;
  readonly message: string;
  readonly detail?: string;
  readonly buttons?: readonly string[];
  /** The button that Enter presses. */
  readonly defaultId?: number;
  /** What closing the box counts as. */
  readonly cancelId?: number;
}

export interface MessageBoxAnswer {
  /** The index of the pressed button. */
  readonly response: number;
}

export interface SystemNotification {
  readonly title: string;
  readonly body: string;
  /** Path of a PNG file; the program's logo without it. */
  readonly icon?: string;
  readonly silent?: boolean;
}
