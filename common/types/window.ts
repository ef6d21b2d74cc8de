export interface Point {
  readonly x: number;
  readonly y: number;
}

export interface Size {
  readonly width: number;
  readonly height: number;
}

/** A rectangle on the desktop, in the units in which pages measure. */
export interface Bounds extends Point, Size {}

/** A window of the registry as a page sees it. */
export interface WindowDescription {
  readonly id: string;
  readonly bounds: Bounds;
  readonly isVisible: boolean;
  readonly isFocused: boolean;
}

/** Where a note was dropped; its window opens there. */
export type NoteWindowOptions = Partial<Point>;

export interface WidgetWindowOptions {
  readonly size?: 'compact' | 'medium';
}
