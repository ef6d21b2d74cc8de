import type { NoteRecord } from './note';

/** An earlier text of a note, without the text. */
export interface NoteVersionSummary {
  readonly id: number;
  /** Milliseconds since the epoch. */
  readonly created_at: number;
  readonly title: string;
  /** Characters of the content; null when it has none. */
  readonly length: number | null;
}

export interface NoteHistory {
  /** Newest first. */
  readonly versions: readonly NoteVersionSummary[];
  /** Names the present state of the note. A restore is refused once it has changed. */
  readonly revision: string;
  readonly policy: NoteHistoryPolicy;
}

/** When versions are kept. */
export interface NoteHistoryPolicy {
  readonly enabled: boolean;
  /** At most one version in this time. */
  readonly intervalSeconds: number;
  readonly limit: number;
}

export interface NoteVersion
  extends Pick<NoteRecord, 'title' | 'content' | 'tags' | 'category' | 'note_type' | 'meta'> {
  readonly id: number;
  /** Milliseconds since the epoch. */
  readonly created_at: number;
}
