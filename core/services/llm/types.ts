import type { AiProviderId } from '../../../common/types/ai/ai';
import type { ToolArguments, UserContent } from '../../../common/types/ai/conversation';

/** A message as the model sees it, in neither provider's format. A transcript is a list of these. */
export type AgentMessage = AgentUserMessage | AgentAssistantMessage | ToolResultMessage;

export interface AgentUserMessage {
  readonly role: 'user';
  readonly content: string | readonly (TextBlock | ImageBlock)[];
  readonly timestamp: number;
  /** In a transcript: the turn that begins with this message. */
  readonly requestId?: string;
}

export interface AgentAssistantMessage {
  readonly role: 'assistant';
  readonly content: readonly AssistantBlock[];
  /** Who wrote it. */
  readonly api: string;
  readonly provider: string;
  readonly model: string;
  /** Absent when the provider does not count. */
  readonly usage?: ModelUsage;
  readonly stopReason: StopReason;
  readonly errorMessage?: string;
  readonly timestamp: number;
}

type StopReason = 'stop' | 'length' | 'error' | 'aborted';

export interface ToolResultMessage {
  readonly role: 'toolResult';
  readonly toolCallId: string;
  readonly toolName?: string;
  readonly content: readonly (TextBlock | ImageBlock)[];
  readonly isError?: boolean;
  readonly timestamp: number;
}

export type AssistantBlock = TextBlock | ThinkingBlock | ToolCallBlock;

export interface TextBlock {
  readonly type: 'text';
  readonly text: string;
}

export interface ImageBlock {
  readonly type: 'image';
  readonly mimeType: string;
  /** Base64, without the beginning of a data URL. */
  readonly data: string;
}

interface ThinkingBlock {
  readonly type: 'thinking';
  readonly thinking: string;
  /** It stood in the reply's text. An endpoint that writes thoughts there may refuse a field for them. */
  readonly inText?: true;
  /** The provider's seal; where there is one, the block is taken back only with it. */
  readonly signature?: string;
}

export interface ToolCallBlock {
  readonly type: 'toolCall';
  readonly id: string;
  readonly name: string;
  readonly arguments: ToolArguments;
  /** What the model wrote was no JSON object: `arguments` is empty, and the call must not run. */
  readonly malformed?: true;
}

export interface ModelUsage {
  readonly input: number;
  readonly output: number;
  readonly cacheRead: number;
  readonly cacheWrite: number;
  readonly totalTokens: number;
  readonly cost: Readonly<Record<'input' | 'output' | 'cacheRead' | 'cacheWrite' | 'total', number>>;
}

/** A message in the form of chat completions, in which the rest of the program writes its requests. */
export interface HistoryMessage {
  readonly role: 'system' | 'user' | 'assistant' | 'tool';
  readonly content: UserContent;
  readonly tool_calls?: readonly HistoryToolCall[];
  readonly tool_call_id?: string;
}

export interface HistoryToolCall {
  readonly id: string;
  readonly type: 'function';
  /** The arguments are JSON text. */
  readonly function: { readonly name: string; readonly arguments: string };
}

/** A tool as it is offered to the model. */
export interface ToolDefinition {
  readonly type: 'function';
  readonly function: {
    readonly name: string;
    readonly description: string;
    /** A JSON schema. */
    readonly parameters: {
      readonly type: 'object';
      readonly properties: Readonly<Record<string, unknown>>;
      readonly required?: readonly string[];
      readonly additionalProperties?: boolean;
    };
  };
}

/** Where a request goes and what is understood there. Made anew for each request. */
export interface ModelDescription {
  readonly id: string;
  readonly name: string;
  readonly api: 'openai-completions' | 'anthropic-messages';
  readonly provider: AiProviderId;
  readonly baseUrl: string;
  readonly input: readonly ('text' | 'image')[];
  /** The output limit of a format that demands one; else 0. */
  readonly maxTokens: number;
  /** What chat completions call the output limit there. */
  readonly maxTokensField: 'max_tokens' | 'max_completion_tokens';
  readonly headers?: Readonly<Record<string, string>>;
}

export interface RequestOptions {
  readonly apiKey: string;
  readonly temperature?: number;
  readonly maxTokens?: number;
  /** How long the provider may stay silent. */
  readonly timeoutMs: number;
  readonly signal?: AbortSignal;
  /** The tools stay declared, but the model is to answer in words. */
  readonly toolChoice?: 'none';
  /** For models that take tools only without reasoning. Others refuse the field. */
  readonly reasoningEffort?: 'none';
  /** Every reply goes back with reasoning, also that of another model. */
  readonly returnsReasoning?: true;
  /** The ids of calls go back short, also those that the same model gave. */
  readonly shortensIds?: true;
}

export interface RequestContext {
  readonly systemPrompt?: string;
  readonly messages: readonly AgentMessage[];
  readonly tools?: readonly ToolDefinition[];
}

/** What a reply has to say while it arrives. */
export type ReplyEvent =
  | { readonly type: 'text_delta'; readonly delta: string }
  | { readonly type: 'thinking_delta'; readonly delta: string }
  | { readonly type: 'toolcall_start'; readonly name: string };

/** Every stream ends with exactly one "done" or "error". */
export type ModelEvent =
  | ReplyEvent
  | { readonly type: 'done'; readonly message: AgentAssistantMessage }
  | { readonly type: 'error'; readonly reason: 'error' | 'aborted'; readonly error: AgentAssistantMessage };
