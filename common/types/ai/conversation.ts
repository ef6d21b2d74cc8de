import type { MemoryLayer } from './memory';

/** What started an AI conversation. */
export type ConversationSource = 'general' | 'note' | 'task-planning' | 'automation';

/**
 * An AI conversation as pages see it. The transcript that goes to the language model stays in the core.
 * Times are milliseconds since the epoch.
 */
export interface ConversationRecord {
  readonly id: string;
  readonly title: string;
  /** The id of the note it belongs to, as text. */
  readonly noteId: string | null;
  readonly source: ConversationSource;
  readonly messages: readonly DisplayMessage[];
  readonly createdAt: number | null;
  readonly updatedAt: number | null;
}

/** A conversation in a list, without what was said. */
export interface ConversationHead extends Omit<ConversationRecord, 'messages'> {
  /** Null where counting would take long: photos make a conversation big. */
  readonly messageCount: number | null;
}

/** What a page may write. Messages come from the core alone; a title or note that is left out is cleared. */
export interface ConversationMetadata {
  readonly id: string;
  readonly title?: string | null;
  readonly noteId?: string | number | null;
  readonly source?: ConversationSource | null;
  readonly createdAt?: number | null;
  readonly updatedAt?: number | null;
}

/** One entry of a conversation as it is shown. */
export type DisplayMessage = UserMessage | AssistantMessage;

export interface UserMessage {
  readonly role: 'user';
  readonly content: UserContent;
  readonly metadata?: MessageMetadata;
}

/** Optional lists are left out when they would be empty. */
export interface AssistantMessage {
  readonly role: 'assistant';
  /** Markdown. */
  readonly content: string;
  readonly actions?: readonly PendingAction[];
  readonly toolCalls?: readonly ToolMarker[];
  readonly steps?: readonly StepNode[];
  readonly contextSources?: readonly ContextSource[];
  /** The user stopped the reply; the content is what had arrived. */
  readonly stopped?: true;
  /** Missing in replies of earlier versions, which told it by their words alone. */
  readonly ending?: ReplyEnding;
  readonly memoryUpdates?: MemoryUpdates;
  /** The id of the card whose successful execution this message reports. */
  readonly actionResultFor?: string;
  readonly metadata?: MessageMetadata;
}

/** Truncated by a limit of the output. */
export type ReplyEnding = 'complete' | 'truncated' | 'failed';

/** Sent as typed, or in parts when pictures go with the text. */
export type UserContent = string | readonly ContentPart[];

export type ContentPart =
  | { readonly type: 'text'; readonly text: string }
  /** The picture itself, as a base64 data URL, or where it is stored. */
  | { readonly type: 'image_url'; readonly image_url: { readonly url: string } };

export interface MessageMetadata {
  readonly conversationId?: string;
  readonly noteId?: string;
  readonly source?: ConversationSource;
  /** The turn that produced the reply; on assistant messages only. */
  readonly requestId?: string;
}

/** What the reply was based on, for its source labels. */
export interface ContextSource {
  readonly type: 'currentNote' | 'relatedNote' | 'memory';
  readonly id: string | number;
  readonly label: string;
}

/** A tool call of a reply. */
export interface ToolMarker {
  readonly name: string;
  readonly args?: ToolArguments;
  readonly done: boolean;
  readonly summary?: string;
  readonly error?: string;
  /** While the reply grows, the card stands here; a stored reply keeps it in `actions` (old ones still here). */
  readonly action?: PendingAction;
}

/** A node in the progress tree of a long-running tool. */
export interface StepNode {
  readonly id: string;
  readonly parentId?: string | null;
  readonly stepType?: string;
  readonly title?: string;
  /** "running" while open, "done" at the end unless the tool reports something else. */
  readonly status?: string;
  readonly content?: string;
  readonly meta?: Readonly<Record<string, unknown>>;
  /** Stored conversations keep only the beginning of long contents. */
  readonly contentTruncated?: boolean;
}

export type ToolArguments = Readonly<Record<string, unknown>>;

export type ActionStatus =
  'pending' | 'running' | 'done' | 'failed' | 'cancelled' | 'dismissed' | 'superseded';

/** A change that the assistant proposes and the user confirms: the card in the conversation. */
export interface PendingAction {
  readonly actionId: string;
  /** The tool that makes the change. */
  readonly name: string;
  readonly label: string;
  readonly summary: string;
  readonly args: ToolArguments;
  readonly context: ActionContext | null;
  readonly preview?: NoteEditPreview;
  readonly memoryReview?: MemoryReview | null;
  /** A card without a status waits, like "pending". */
  readonly status?: ActionStatus;
  readonly error?: string;
  readonly resultMessage?: string;
  /** The note that the action created or changed. */
  readonly resultNoteId?: number;
  readonly resultData?: WidgetActionResult;
}

/** Where the user was when the change was proposed: it is executed there, whatever is open by then. */
export interface ActionContext {
  readonly selectedNoteId?: string | number | null;
  readonly currentNoteId?: string | number | null;
  readonly source?: ConversationSource;
  /** Pictures of the request as base64 data URLs; kept for whiteboards and widgets only. */
  readonly referenceImages?: readonly string[];
}

/** Before and after of a note edit; long texts are shortened. */
export type NoteEditPreview = (
  | { readonly mode: 'partial' }
  | { readonly mode: 'rewrite'; readonly changedLines: number }
) & {
  /** The beginnings of the first few of `total`. */
  readonly changes: readonly TextChange[];
  /** Missing where earlier versions stored a rewrite, as one change. */
  readonly total?: number;
  /** By how many characters the text becomes shorter. */
  readonly lostChars?: number;
  /** The tasks that would no longer be linked to their todos. */
  readonly unlinked?: readonly string[];
};

export interface TextChange {
  readonly before: string;
  readonly after: string;
  readonly contextBefore: string;
  readonly contextAfter: string;
}

/** Memories that resemble the one to be stored. */
export interface MemoryReview {
  /** "warning" when one of them is a likely duplicate. */
  readonly level: 'warning' | 'info';
  readonly summary: string;
  readonly candidates: readonly MemoryCandidate[];
}

export interface MemoryCandidate {
  readonly id: number;
  readonly content: string;
  readonly score: number;
  readonly category: string;
  readonly memory_layer: MemoryLayer;
}

/** The memories that changed by themselves after a reply, and whether the user undid that. */
export interface MemoryUpdates {
  readonly changes: readonly MemoryChange[];
  /** The user has also named a secret, which is not remembered. */
  readonly withheld?: boolean;
  /** Why the memory is as it was, although the user had asked for a change. */
  readonly missed?: 'notReady' | 'off' | 'failed';
  readonly reverted: boolean;
}

/** One change of the long-term memory, with what is needed to undo it. */
export interface MemoryChange {
  readonly op: 'add' | 'update' | 'delete';
  /** The memory that holds the content now, or the removed one. */
  readonly id: number;
  /** The memory that an update replaced. */
  readonly previousId?: number;
  readonly content: string;
  readonly previousContent?: string;
  readonly layer: MemoryLayer;
}

/** What became of a confirmed widget card. */
export interface WidgetActionResult {
  readonly mode?: 'create' | 'update';
  readonly widgetId?: string;
  readonly widgetName?: string;
  readonly instanceId?: string;
  readonly instanceCount?: number;
  readonly version?: number;
  /** The version to return to; a new widget has none. */
  readonly previousVersion?: number;
  readonly fixedRounds?: number;
  readonly remainingProblems?: readonly string[];
}

/** How the execution of a card ended, as the window that ran it reports. */
export interface ActionOutcome {
  readonly success: boolean;
  readonly cancelled?: boolean;
  readonly message?: string;
  readonly error?: string;
  readonly resultNoteId?: number | null;
  readonly resultData?: WidgetActionResult | null;
}
