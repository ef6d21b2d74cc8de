import type { TokenUsage } from '../../../../common/types/ai/ai';
import type { ChatChunk } from '../../../../common/types/ai/chatChunk';
import type { ToolArguments } from '../../../../common/types/ai/conversation';
import type { AgentMessage, ModelDescription, RequestOptions, ToolDefinition } from '../../llm/types';

export interface ChatRequest {
  readonly model: ModelDescription;
  readonly requestOptions: RequestOptions;
  readonly systemPrompt: string;
  readonly history: readonly AgentMessage[];
  /** The user's message of this turn. */
  readonly prompt: AgentMessage | undefined;
  /** The time of the first message that goes along, when the model has refused those before it as too much. */
  readonly oldestSent?: number;
  /** Gets that time when it does so now. */
  readonly onOmitOldest?: (oldestSent: number) => void;
  readonly toolSession: ToolSession;
  /** Gets every call, also of a tool that is not on offer, and answers JSON text. */
  readonly executeTool: (name: string, args: ToolArguments, runtime: ToolRuntime) => string | Promise<string>;
  readonly onChunk?: (chunk: ChatChunk) => void;
  /** Gets what the turn had added to the history when it failed or was stopped, in a form that can be continued. */
  readonly onBreak?: (newMessages: readonly AgentMessage[]) => void;
  /** Gets the same after each call of a tool, while the turn goes on. */
  readonly onToolResult?: (newMessages: readonly AgentMessage[]) => void;
  readonly abortSignal?: AbortSignal;
  readonly disableTools?: boolean;
  /** Given the reply of a turn without a card, it may answer a notice that makes the model try once more. */
  readonly phantomNudge?: ((text: string) => string | null | undefined) | null;
}

export interface ToolSession {
  /** What is on offer now; asked again after each round of calls. */
  getTools(): readonly ToolDefinition[];
  canExecute(name: string): boolean;
}

export interface ToolRuntime {
  readonly onChunk?: (chunk: ChatChunk) => void;
  readonly abortSignal?: AbortSignal;
}

export type TaskStatus = 'awaiting_confirmation' | 'delivered' | 'incomplete';

/** Why a task stayed incomplete. */
export type BudgetStopReason = 'context_budget' | 'no_progress' | 'budget';

export interface ChatResult {
  /** All text of the turn. */
  readonly content: string;
  readonly usage: TokenUsage | null;
  readonly finishReason: 'stop' | 'length';
  readonly truncated: boolean;
  /** The model could not take in the whole conversation. */
  readonly omitsOldest: boolean;
  readonly taskStatus?: TaskStatus;
  readonly stopReason?: BudgetStopReason;
  readonly pendingConfirmation: boolean;
  readonly retriedPhantomClaim: boolean;
  /** What the turn added to the history, the prompt first. */
  readonly newMessages: readonly AgentMessage[];
}
