/** What the content of a whiteboard note holds, as JSON text. Without content the whiteboard is empty. */
export interface WhiteboardScene {
  readonly type: 'excalidraw';
  readonly version: 2;
  readonly source: string;
  /** From the bottom up. */
  readonly elements: readonly WhiteboardElement[];
  readonly appState: WhiteboardAppState;
  readonly fileMap: WhiteboardFileMap;
}

/** The fields beyond these belong to the drawing component. */
export interface WhiteboardElement {
  readonly id: string;
  readonly type: string;
  /** Deleted elements may stay in a scene; every reader skips them. */
  readonly isDeleted?: boolean;
  readonly [field: string]: unknown;
}

/** How the user wants drawn what is new. */
export type WhiteboardStyle = 'neat' | 'sketchy';

export interface WhiteboardAppState {
  readonly viewBackgroundColor?: string;
  /** 1: hand-drawn; 2: plain. */
  readonly currentItemFontFamily?: number;
  readonly gridModeEnabled?: boolean;
  readonly gridSize?: number | null;
  readonly scrollX?: number;
  readonly scrollY?: number;
  readonly zoom?: { readonly value: number };
}

/** By the file id that picture elements name. Drafts and imported scenes still hold the pictures themselves. */
export type WhiteboardFileMap = Readonly<Record<string, WhiteboardFileRef | WhiteboardImage>>;

/** A picture that is stored as a file. */
export interface WhiteboardFileRef {
  /** In `images/whiteboard/`, named after its content. */
  readonly fileName: string;
  readonly mimeType: string;
  /** Milliseconds since the epoch. */
  readonly created: number;
}

/** A picture as the drawing component holds it. */
export interface WhiteboardImage {
  readonly id: string;
  readonly mimeType: string;
  readonly dataURL: string;
  /** Milliseconds since the epoch. */
  readonly created: number;
  readonly lastRetrieved?: number;
}

export type WhiteboardImages = Readonly<Record<string, WhiteboardImage>>;

export interface WhiteboardStorageStats {
  readonly totalFiles: number;
  /** Bytes. */
  readonly totalSize: number;
  /** With two decimals. */
  readonly totalSizeMB: string;
  readonly storageDir: string;
  readonly whiteboardDir: string;
}
