import type { NoteType } from '../notes/note';
import type { TodoRecord } from '../todos/todo';

/** What a page tells the assistant about the user's surroundings. Empty parts are left out. */
export interface ContextPackage {
  readonly location?: PageLocation;
  /** The note that the request is about. */
  readonly currentNote?: ContextNote;
  /** Best match first. */
  readonly relatedNotes?: readonly RelatedNote[];
  /** Open todos that are overdue or due soon. */
  readonly todayTodos?: readonly ContextTodo[];
  /** Filled in by the core, whatever a page puts here. */
  readonly memories?: readonly ContextMemory[];
  /** The settings that only the page knows, by key. */
  readonly appSettings?: Readonly<Record<string, unknown>>;
  readonly taskInstruction?: string;
}

interface PageLocation {
  readonly view: string;
  readonly label: string;
  readonly noteOpen: boolean;
}

/** How old something is, in words for the model. */
interface Age {
  readonly timeLabel: string;
  /** A warning that it may be out of date; "" when it is recent. */
  readonly stalenessLabel: string;
}

export interface ContextNote extends Age {
  readonly id: number;
  readonly title: string;
  readonly note_type: NoteType;
  /** Parted by commas. */
  readonly tags: string;
  readonly content: string;
  readonly created_at?: string;
  readonly updated_at?: string;
  /** False when the user attached a note that is not on the screen. */
  readonly visible?: boolean;
}

export interface RelatedNote extends Age {
  readonly id: number;
  readonly title: string;
  readonly tags: string;
  readonly excerpt: string;
  readonly created_at?: string;
  readonly updated_at?: string;
  readonly score: number;
  readonly reasons: readonly string[];
}

export interface ContextTodo
  extends Pick<
    TodoRecord,
    'id' | 'content' | 'description' | 'due_date' | 'tags' | 'is_important' | 'is_urgent'
  > {
  readonly isOverdue: boolean;
  readonly isDueToday: boolean;
  readonly isUpcoming: boolean;
  readonly timeLabel: string;
}

export interface ContextMemory extends Partial<Age> {
  readonly id: number;
  readonly content: string;
  readonly category?: string;
  readonly memory_layer?: string;
  /** 0 to 1. */
  readonly score?: number;
  readonly vecScore?: number;
  /** Milliseconds since the epoch, as all times of memories. */
  readonly created_at?: number;
  readonly updated_at?: number;
}
