import type { UserContent } from './conversation';

/** "custom" is any service that speaks one of the two formats. */
export type AiProviderId = 'openai' | 'deepseek' | 'qwen' | 'anthropic' | 'custom';

export interface AiProvider {
  readonly id: AiProviderId;
  readonly name: string;
  readonly description: string;
  readonly models: readonly string[];
  readonly requiresApiKey: boolean;
  readonly requiresApiUrl: boolean;
}

/** The assistant's connection and habits. Keys are in clear here and encrypted where they are stored. */
export interface AiConfig {
  readonly enabled: boolean;
  readonly provider: AiProviderId;
  readonly apiKey: string;
  /** There is one, and it stays, but the system's keyring is closed. */
  readonly isKeyUnreadable?: boolean;
  /** For "custom" only. */
  readonly apiUrl: string;
  /** For "custom" only. */
  readonly apiFormat: 'openai' | 'anthropic';
  readonly model: string;
  readonly temperature: number;
  /** Without it the provider's own temperature applies. */
  readonly temperatureEnabled: boolean;
  readonly limitMaxTokens: boolean;
  readonly maxTokens: number;
  /** The model can read pictures. */
  readonly visionEnabled: boolean;
  readonly webSearchEnabled: boolean;
  readonly webSearchProvider: 'vevidudo' | 'custom';
  readonly webSearchApiKey: string;
  readonly webSearchApiUrl: string;
  readonly webSearchCount: number;
  readonly autoTitleEnabled: boolean;
  readonly autoTagsEnabled: boolean;
  readonly canvasSvgEnabled: boolean;
}

export interface ChatMessage {
  readonly role: 'system' | 'user' | 'assistant';
  readonly content: UserContent;
}

export interface ChatOptions {
  /** Needed to cancel the request; one request at a time under the same id. */
  readonly requestId?: string;
  readonly temperature?: number;
  readonly maxTokens?: number;
  /** Leave out the user's own limit. */
  readonly bypassTokenLimit?: boolean;
  /** Continue a reply that was cut off by its length; on unless false. */
  readonly autoContinue?: boolean;
  /** How long to wait for the next piece of the answer. */
  readonly timeoutMs?: number;
}

export interface TokenUsage {
  readonly prompt_tokens: number;
  readonly completion_tokens: number;
  readonly total_tokens: number;
}

export interface ChatCompletion {
  readonly content: string;
  /** Null when the provider does not count. */
  readonly usage: TokenUsage | null;
  readonly finishReason: 'stop';
}

/** A canvas as the model wrote it: a tree of primitives or Mermaid source. */
export interface CanvasDesign {
  readonly title?: string;
  readonly canvas?: Readonly<Record<string, unknown>>;
  readonly mermaid?: string;
}

export interface AnnotationRequest {
  readonly title?: string;
  readonly content?: string;
  readonly existingTags?: readonly string[];
  /** Tags in use elsewhere, to choose from first. */
  readonly libraryTags?: readonly string[];
}

/** Suggestions for a note; an empty title means that the present one fits. */
export interface NoteAnnotation {
  readonly title: string;
  readonly tags: readonly string[];
}

export interface WebSearchResult {
  readonly title: string;
  readonly url: string;
  readonly snippet: string;
}
