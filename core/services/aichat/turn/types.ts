import type { TurnOptions } from '../../../../common/types/ai/aiSession';
import type { ChatChunk } from '../../../../common/types/ai/chatChunk';
import type { ContextPackage } from '../../../../common/types/ai/contextPackage';
import type { UserContent } from '../../../../common/types/ai/conversation';
import type { AgentMessage } from '../../llm/types';
import type { ChatRequest, ChatResult } from '../agent/types';

export interface Turn {
  /** What the model has seen before, without the new message. */
  readonly transcript?: readonly AgentMessage[];
  readonly userContent: UserContent;
  readonly onChunk?: (chunk: ChatChunk) => void;
  readonly onToolResult?: ChatRequest['onToolResult'];
  readonly options?: RunOptions;
}

export interface RunOptions extends TurnOptions {
  /** What memories are recalled by. */
  readonly memoryQuery?: string;
  /** One of the last replies has left one, and the user hasn't decided yet. */
  readonly hasWaitingCard?: boolean;
  readonly abortSignal?: AbortSignal;
  readonly conversationId?: string;
  readonly requestId?: string;
}

export type TurnResult = CompletedTurn | BrokenTurn;

export interface CompletedTurn
  extends Omit<ChatResult, 'content' | 'pendingConfirmation' | 'retriedPhantomClaim'> {
  readonly success: true;
  readonly fullContent: string;
  readonly outputLimitApplied: boolean;
  readonly memoryToolUsed: boolean;
  /** With the memories that were recalled. */
  readonly contextPackage: ContextPackage;
}

export interface BrokenTurn {
  readonly success: false;
  readonly cancelled?: true;
  /** In words for the user. */
  readonly error: string;
  /** The model would refuse the same question again. */
  readonly isRefusedForGood?: true;
  /** What had come until then. */
  readonly fullContent: string;
  /** All of it, for a model that is to go on from there. Missing when the model was never asked. */
  readonly newMessages?: readonly AgentMessage[];
}
