import type { NoteRecord } from '../notes/note';

export type ClipKind = 'article' | 'selection' | 'bookmark';

/** Where a clipped note came from; kept as `source` in the note's `meta`. */
export interface ClipSource {
  readonly type: 'clip';
  readonly kind: ClipKind;
  readonly url: string;
  /** The address without tracking parameters and the like: two clips with the same key are of the same page. */
  readonly urlKey: string;
  readonly site: string;
  readonly byline: string;
  /** Who asked: "app", "mcp" or the id of a plugin. */
  readonly via: string;
  /** Milliseconds since the epoch. */
  readonly clippedAt: number;
}

export interface ClipSettings {
  readonly defaultTags: readonly string[];
  readonly aiSummary: boolean;
  readonly aiTags: boolean;
  /** Also make a todo to read the page. */
  readonly createTodo: boolean;
}

/** Tags may come as typed, parted by commas. */
export type ClipSettingsPatch = Partial<Omit<ClipSettings, 'defaultTags'>> & {
  readonly defaultTags?: string | readonly string[];
};

/** What is left out follows the settings. */
export interface ClipOptions extends Partial<Omit<ClipSettings, 'defaultTags'>> {
  readonly kind?: 'article' | 'bookmark';
  /** In addition to the default tags. */
  readonly tags?: string | readonly string[];
  readonly allowDuplicate?: boolean;
}

export type ClipResult = SavedClip | DuplicateClip;

export interface SavedClip {
  readonly duplicate?: undefined;
  readonly noteId: number;
  readonly syncId: string;
  readonly title: string;
  readonly tags: readonly string[];
  /** How many of the remote pictures were copied; the others keep their address. */
  readonly images: { readonly localized: number; readonly total: number };
}

/** The page was clipped before: nothing was written, and this is the older note. */
export interface DuplicateClip {
  readonly duplicate: true;
  readonly noteId: number;
  readonly syncId: string;
  readonly title: string;
}

export interface ClippedEvent {
  readonly note: NoteRecord;
  readonly via: string;
}
