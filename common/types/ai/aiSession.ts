import type { ContextPackage } from './contextPackage';
import type { ActionContext, ConversationMetadata, StepNode, ToolMarker, UserContent } from './conversation';

/** Where a turn was started; it decides which memories are recalled and whether new ones are stored. */
export type TurnScene = 'chat_panel' | 'floating_panel' | 'selection_panel' | 'whiteboard' | 'automation';

export interface TurnRequest {
  readonly conversationId: string;
  /** For a conversation that does not exist yet. */
  readonly meta?: Omit<ConversationMetadata, 'id'>;
  readonly content: UserContent;
  /** What of the content the user has written. The rest, such as a file or a quotation, gives no orders to remember. */
  readonly text?: string;
  readonly options?: TurnOptions;
}

export interface TurnOptions {
  readonly scene?: TurnScene;
  /** How the id of the turn begins. */
  readonly requestPrefix?: string;
  /** The title while the user has not written anything to take one from. */
  readonly defaultTitle?: string;
  /** A title that stays whatever is written. */
  readonly fixedTitle?: string;
  readonly contextPackage?: ContextPackage;
  readonly actionContext?: ActionContext;
  /** Changes wait for the user's consent unless this is false. */
  readonly requireConfirmation?: boolean;
  readonly disabledTools?: readonly string[];
  /** True: no tools at all. */
  readonly disableTools?: boolean;
  readonly maxTokens?: number;
  readonly temperature?: number;
}

export type TurnOutcome =
  | {
      readonly success: true;
      readonly requestId: string;
      readonly content: string;
      /** The cards of the reply that wait for the user. */
      readonly pendingCards: number;
    }
  | {
      readonly success: false;
      readonly cancelled?: true;
      readonly error?: string;
      /** With it, the failure already stands in the conversation and needs no notice of its own. */
      readonly requestId?: string;
      readonly pendingCards?: number;
    };

/** A reply that is still growing. */
export interface StreamDraft {
  readonly streamContent: string;
  readonly toolCalls: readonly ToolMarker[];
  readonly steps: readonly StepNode[];
  /** The tool that is being prepared or runs. */
  readonly activeTool: string | null;
}

export interface ActiveStream {
  readonly conversationId: string;
  readonly requestId: string;
  readonly draft: StreamDraft;
}

export interface StreamEvent {
  readonly conversationId: string;
  readonly requestId: string;
  /** Null when the turn has ended. */
  readonly draft: StreamDraft | null;
}
