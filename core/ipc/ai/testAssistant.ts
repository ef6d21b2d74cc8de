import type {
  AIChatContract,
  AIServiceContract,
  AssistantServices,
  ConversationSessionsContract,
} from '../../services/contracts/assistant';

// An assistant that can do nothing. Tests give it what they need.

async function fail(): Promise<never> {
  throw new Error('模型没有响应');
}

export const IDLE_SERVICE: AIServiceContract = {
  getConfig: fail,
  saveConfig: fail,
  testConnection: fail,
  getProviders: fail,
  chat: fail,
};

export const IDLE_SEARCH: AssistantServices['webSearchService'] = { testConnection: fail };

export const IDLE_CHAT: AIChatContract = {
  composeCanvas: fail,
  autoAnnotate: fail,
  executePendingAction: fail,
  consumePendingAction: fail,
};

export const IDLE_SESSIONS: ConversationSessionsContract = {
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
