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
export interface NoteWindowOptions extends Partial<Point> {
  /** The note has been made for this window. */
  readonly isNew?: boolean;
}

export interface WidgetWindowOptions {
  readonly size?: 'compact' | 'medium';
}

/** What the desktop can do with windows on this computer. The settings say so beside what it can't. */
export interface SystemAbilities {
  /** Windows can do without the system's frame, and so show a title bar of their own. */
  readonly frameless: boolean;
  readonly opacity: boolean;
  readonly clickThrough: boolean;
  /** Windows can be kept out of screenshots and recordings. */
  readonly contentProtection: boolean;
}
