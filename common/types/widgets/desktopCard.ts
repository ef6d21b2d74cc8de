import type { Bounds } from '../system/window';

/** The cards of the home page that come with the program. */
export const homeCardIds = [
  'quick-note',
  'todo-rate',
  'todo-today',
  'upcoming',
  'recent-notes',
  'todo-overdue',
  'notes-overview',
  'focus',
  'heatmap',
  'top-words',
  'plugins',
  'recent-clips',
  'pinned-notes',
  'review',
  'tags',
] as const;
export type HomeCardId = (typeof homeCardIds)[number];

export function isHomeCardId(id: unknown): id is HomeCardId {
  return homeCardIds.some((known) => known === id);
}

export type DesktopCardSize = 'compact' | 'medium';

/** "desktop" is an ordinary window that stays when the user clears the desktop, "top" lies above all others. */
export type DesktopCardLayer = 'desktop' | 'top';

/** A card that the user pinned to the desktop, as it is stored: a widget instance or a home card. */
export type DesktopCardEntry = {
  readonly size: DesktopCardSize;
  readonly layer: DesktopCardLayer;
  /** Null until the card has been open once. */
  readonly bounds: Bounds | null;
  readonly pinnedAt: number;
} & (
  | { readonly instanceId: string; readonly cardId?: undefined }
  | { readonly cardId: HomeCardId; readonly instanceId?: undefined }
);

/** `key` is the instance id, or `home:` followed by the id of the home card. */
export type DesktopCard = DesktopCardEntry & { readonly key: string };

/** What to pin: an instance by its id, or a home card. */
export type DesktopCardTarget = string | { readonly cardId: HomeCardId };

export type DesktopPinAnswer =
  | { readonly pinned: true; readonly size: DesktopCardSize; readonly key: string }
  /** It was there already and has come forward. */
  | { readonly reused: true; readonly key: string };

/** How all cards on this computer look and react. */
export interface DesktopCardSettings {
  /** 0.15 to 1. */
  readonly opacity: number;
  readonly blur: boolean;
  /** 0.7 to 1.25. */
  readonly scale: number;
  /** Clicks go to what lies beneath; it is in force only without blur. */
  readonly clickThrough: boolean;
}

export interface DesktopCardAppearance extends DesktopCardSettings {
  readonly blurSupported: boolean;
}

/** Where the pointer is over a card that lets clicks through, in pixels from the window's corner. */
export type DesktopPointer =
  { readonly inside: false } | { readonly inside: true; readonly x: number; readonly y: number };

/** What the main window opens when a card, or something in it, is clicked. */
export interface CardTarget {
  readonly view?: 'notes' | 'todo' | 'timeline' | 'plugins';
  readonly filterBy?: 'today' | 'all' | 'overdue';
  readonly pluginStore?: boolean;
  readonly noteId?: number;
  /** What the list of notes is to search for. */
  readonly search?: string;
  /** The todo on which to start focusing; null opens the focus view without one. */
  readonly focusTodoId?: number | null;
  /** A note that another window has just made, and for which the user is typing there. */
  readonly newNoteId?: number;
  /** The dialog for a new todo, with the words that another window offers under this name. */
  readonly newTodo?: string;
  /** A floating panel, also with words. */
  readonly panel?: { readonly name: PanelName; readonly words: string };
}

export type PanelName = 'aiCommandCenter' | 'noteNavigator' | 'commandPalette';
