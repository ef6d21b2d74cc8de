import type { TagsInput } from '../notes/tag';
import type { FlagInput, StoredFlag, StoredTime } from '../stored';

export const REPEAT_TYPES = ['none', 'daily', 'weekly', 'monthly', 'yearly', 'custom'] as const;
export type RepeatType = (typeof REPEAT_TYPES)[number];

/** A todo as it is stored. */
export interface TodoRecord {
  readonly id: number;
  /** Names the todo on every device, in links and in the sync folder. */
  readonly sync_id: string;
  readonly content: string;
  /** Markdown. */
  readonly description: string;
  /** Names joined by ",". */
  readonly tags: string;
  /** A repeating todo with a due date stays 0; its `completions` tell. */
  readonly is_completed: StoredFlag;
  readonly is_important: StoredFlag;
  readonly is_urgent: StoredFlag;
  readonly due_date: DueDate | null;
  readonly end_date: DueDate | null;
  readonly item_type: 'todo' | 'event';
  /** 0: all day. */
  readonly has_time: StoredFlag;
  readonly focus_time_seconds: number;
  readonly repeat_type: RepeatType;
  /**
   * Weekdays from 1 (Monday) to 7, joined by ",". Of a monthly or yearly todo, the day of the month to which it comes back
   * after a shorter one, such as "31".
   */
  readonly repeat_days: string;
  readonly repeat_interval: number;
  /** `next_due_date` and `is_recurring` belong to an earlier form of repeating todos. */
  readonly next_due_date: string | null;
  readonly is_recurring: StoredFlag;
  /** A subtask holds its parent's `sync_id`. A number comes from the earlier repeating todos and means nothing. */
  readonly parent_todo_id: string | number | null;
  /** JSON list of the local days on which a repeating todo was done. */
  readonly completions: string;
  readonly is_deleted: StoredFlag;
  readonly deleted_at: StoredTime | null;
  readonly created_at: StoredTime;
  readonly updated_at: StoredTime;
  /** Of a subtask that was ticked for the next round of a repeating todo, the day on which that begins. */
  readonly completed_at: StoredTime | null;
}

/**
 * "YYYY-MM-DD" for a whole day. With a time of day it is an ISO time in UTC or, for a repeating todo that was done
 * before, local time without a zone.
 */
export type DueDate = string;

export interface NewTodo {
  readonly content: string;
  readonly description?: string;
  readonly tags?: TagsInput;
  readonly is_important?: FlagInput;
  readonly is_urgent?: FlagInput;
  /** A time without a zone is local. */
  readonly due_date?: string | null;
  readonly repeat_type?: RepeatType;
  readonly repeat_days?: string;
  readonly repeat_interval?: number;
  /** The parent's `sync_id`. */
  readonly parent_todo_id?: string | null;
}

/** Columns that can change, in stored form. What is left out stays as it is. */
export type TodoColumns = Partial<Omit<TodoRecord, 'id' | 'sync_id' | 'created_at' | 'deleted_at'>>;

type Normalised = 'tags' | 'is_completed' | 'is_important' | 'is_urgent';

export interface TodoChanges extends Omit<TodoColumns, Normalised> {
  readonly tags?: TagsInput;
  readonly is_completed?: FlagInput;
  readonly is_important?: FlagInput;
  readonly is_urgent?: FlagInput;
  /** What these texts said when their writer read them. Where others have changed one since, both changes are kept. */
  readonly base?: Partial<TodoTexts>;
}

/** What the user writes in words. */
export type TodoTexts = Readonly<Record<'content' | 'description' | 'tags', string>>;

/** Goes to the database unchanged, unlike the changes of a single todo. */
export type TodoBatchChange = TodoColumns & { readonly id: number };

export interface TodoListOptions {
  readonly includeCompleted?: boolean;
  readonly includeDeleted?: boolean;
  /** "quadrant" has an order of its own, whatever `sortOrder` says. */
  readonly sortBy?: 'quadrant' | 'due_date' | 'created_at' | 'updated_at';
  readonly sortOrder?: 'ASC' | 'DESC';
}

/** Both flags in one word: urgent and important, important only, urgent only, neither. */
export type TodoPriority = 'urgent' | 'important' | 'normal' | 'low';

export type TodoQuadrant =
  'urgent_important' | 'not_urgent_important' | 'urgent_not_important' | 'not_urgent_not_important';

export type TodosByQuadrant = Readonly<Record<TodoQuadrant, readonly TodoRecord[]>>;

export interface PrioritisedTodo extends TodoRecord {
  readonly priority: TodoPriority;
  /** The same as `content`. */
  readonly title: string;
}

export type TodoPriorityStats = Readonly<Record<TodoPriority, number>>;

/** Subtasks count only among the deleted. Times are in seconds, rates in per cent. */
export interface TodoStats {
  readonly total: number;
  readonly completed: number;
  readonly pending: number;
  readonly overdue: number;
  /** Without those that are overdue already. */
  readonly dueToday: number;
  readonly deleted: number;
  readonly todayCompleted: number;
  readonly todayWorkload: number;
  /** Null on a day without work. */
  readonly todayCompletionRate: number | null;
  readonly completedOnTime: number;
  readonly completedWithDueDate: number;
  readonly onTimeRate: number;
  /** All the focus time of the todos that changed in the given time, not the focus time spent in it. */
  readonly totalFocusTime: number;
  readonly todayFocusTime: number;
  readonly weekFocusTime: number;
  readonly monthFocusTime: number;
}

export interface TodosExport {
  readonly version: string;
  /** ISO 8601. */
  readonly exportTime: string;
  readonly data: { readonly todos: readonly ExportedTodo[] };
}

interface ExportedTodo {
  readonly content: string;
  readonly is_completed: boolean;
  readonly is_important: boolean;
  readonly is_urgent: boolean;
  readonly due_date: DueDate | null;
  readonly created_at: StoredTime;
  readonly completed_at: StoredTime | null;
}

/** Who changed todos past the todo service. Pages only learn that todos may have changed. */
export type TodosChanged = { readonly source: 'widget' | 'clipper' } | undefined;
