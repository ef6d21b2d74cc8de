/*
 * Ties the assistant's services to the channels that pages call. Where a method is typed with
 * Answering, its parameters and answer follow from the channel's handler signature, so a change to
 * a channel shows up here as a type error in the implementation. Methods written out in full take
 * or answer something that no channel signature supplies here, such as an abort signal.
 */
import type { StepChunk } from '../../../common/types/actionExecution';
import type { CanvasDesign, ChatCompletion, ChatMessage, ChatOptions } from '../../../common/types/ai';
import type { ActiveStream } from '../../../common/types/aiSession';
import type { AutomationTask } from '../../../common/types/automation';
import type { ResultEnvelope } from '../../../common/types/result';
import type { Answering } from './answering';

/** What pages need of the assistant. The last three are there only once its engines run. */
export interface AssistantServices {
  aiService?: AIServiceContract;
  webSearchService?: { testConnection: Answering<'ai:test-web-search'> };
  aiChatService?: AIChatContract;
  conversationSessions?: ConversationSessionsContract;
  automationScheduler?: AutomationSchedulerContract;
}

export interface AIServiceContract {
  getConfig: Answering<'ai:get-config'>;
  saveConfig: Answering<'ai:save-config'>;
  testConnection: Answering<'ai:test-connection'>;
  getProviders: Answering<'ai:get-providers'>;
  /**
   * The signal is required here, whatever ChatOptions says of it, so each caller has to supply a
   * way to stop the request.
   */
  chat(
    messages: readonly ChatMessage[],
    options: ChatOptions & { readonly signal: AbortSignal },
  ): Promise<ResultEnvelope<ChatCompletion>>;
}

export interface AIChatContract {
  composeCanvas(design: {
    readonly request: string;
    readonly abortSignal: AbortSignal;
  }): Promise<CanvasDesign>;
  autoAnnotate: Answering<'ai:auto-annotate'>;
  /**
   * Takes the channel's own parameters with the runtime added as the last one: a channel with (a,
   * b) makes this (a, b, runtime). The answer stays that of the channel.
   */
  executePendingAction(
    ...args: [...action: Parameters<Answering<'ai:execute-pending-action'>>, runtime: ActionRuntime]
  ): ReturnType<Answering<'ai:execute-pending-action'>>;
  /** Takes the action out without running it. */
  consumePendingAction: Answering<'ai:consume-pending-action'>;
}

/**
 * Lets a running action report back through onChunk, and lets its caller stop it through the
 * signal.
 */
export interface ActionRuntime {
  readonly onChunk: (chunk: ActionChunk) => void;
  readonly abortSignal: AbortSignal;
}

/** Whatever an action has to say while it runs. */
export type ActionChunk = StepChunk | { readonly type: string };

export interface ConversationSessionsContract {
  send: Answering<'ai:session-send'>;
  retry: Answering<'ai:session-retry'>;
  cancel: Answering<'ai:session-cancel'>;
  /**
   * Answers directly, not with a promise, so an implementation must have the list at hand.
   */
  activeStreams(): readonly ActiveStream[];
  beginAction: Answering<'ai:session-action-begin'>;
  finishAction: Answering<'ai:session-action-finish'>;
  dismissAction: Answering<'ai:session-action-dismiss'>;
  restoreAction: Answering<'ai:session-action-restore'>;
  markMemoryReverted: Answering<'ai:session-memory-reverted'>;
}

export interface AutomationSchedulerContract {
  /** Earliest next run first. */
  list(): readonly AutomationTask[];
  /** Whether there was such a task. */
  remove(id: string): boolean;
}
