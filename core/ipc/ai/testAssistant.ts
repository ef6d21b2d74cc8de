import type { AIChatService } from '../../services/aichat';
import type { ConversationSessions } from '../../services/aichat/sessions/ConversationSessions';
import type { AIService } from '../../services/aiService/AIService';
import type { Behaviour } from '../../services/testStandIn';
import type { WebSearchService } from '../../services/websearch';

// An assistant that can do nothing. Tests give it what they need.

async function fail(): Promise<never> {
  throw new Error('模型没有响应');
}

export const IDLE_SERVICE: Behaviour<AIService> = {
  getConfig: fail,
  saveConfig: fail,
  testConnection: fail,
  getProviders: fail,
  chat: fail,
};

export const IDLE_SEARCH: Behaviour<WebSearchService> = { testConnection: fail };

export const IDLE_CHAT: Behaviour<AIChatService> = {
  composeCanvas: fail,
  autoAnnotate: fail,
  executePendingAction: fail,
  consumePendingAction: fail,
};

export const IDLE_SESSIONS: Behaviour<ConversationSessions> = {
  send: fail,
  retry: fail,
  cancel: fail,
  activeStreams: () => [],
  beginAction: fail,
  finishAction: fail,
  dismissAction: fail,
  restoreAction: fail,
  markMemoryReverted: fail,
};
