import { ask, listener, request } from '../bridgeMembers';
import type {
  ActionExecution,
  ActionOverrides,
  ActionProgress,
  ActionSnapshot,
} from '../types/ai/actionExecution';
import type {
  AiConfig,
  AiProvider,
  AnnotationRequest,
  CanvasDesign,
  ChatCompletion,
  ChatMessage,
  ChatOptions,
  NoteAnnotation,
  WebSearchResult,
} from '../types/ai/ai';
import type { AutomationTask } from '../types/ai/automation';
import type { NoteRecord } from '../types/notes/note';
import type { Acknowledgement, ResultEnvelope, ResultWith } from '../types/result';
import { sessionMembers } from './session';

/** The assistant's settings, single requests to the model, and the changes that wait for the user's consent. */
export const aiMembers = {
  getConfig: ask('ai:get-config')<() => ResultEnvelope<AiConfig>>(),
  /** Fields that are left out stay as they are. */
  saveConfig: request('ai:save-config')<(config: Partial<AiConfig>) => ResultEnvelope>(),
  /** Tries settings that need not be saved. */
  testConnection: ask('ai:test-connection')<(config: Partial<AiConfig>) => ResultEnvelope>(),
  /** Without an argument it tries the saved settings. */
  testWebSearch:
    ask('ai:test-web-search')<
      (
        config?: Partial<AiConfig> | null,
      ) => ResultWith<{ readonly message: string; readonly results: readonly WebSearchResult[] }>
    >(),
  getProviders: ask('ai:get-providers')<() => ResultEnvelope<readonly AiProvider[]>>(),
  chat: ask('ai:chat')<
    (messages: readonly ChatMessage[], options?: ChatOptions) => ResultEnvelope<ChatCompletion>
  >(),
  /** Stops `chat` and `composeCanvas` alike; it succeeds when there is nothing to stop, too. */
  cancelChat: ask('ai:cancel-chat')<(requestId: string) => ResultEnvelope>(),
  /** Succeeds when this window was executing the action. */
  cancelPendingAction: ask('ai:cancel-pending-action')<(actionId: string) => Acknowledgement>(),
  composeCanvas:
    ask('ai:compose-canvas')<(requestId: string, text: string) => ResultEnvelope<CanvasDesign>>(),
  listAutomations: ask('ai:automations-list')<() => ResultEnvelope<readonly AutomationTask[]>>(),
  removeAutomation: request('ai:automations-remove')<(id: string) => ResultEnvelope>(),
  autoAnnotate: request('ai:auto-annotate')<(note: AnnotationRequest) => ResultEnvelope<NoteAnnotation>>(),
  executePendingAction:
    request('ai:execute-pending-action')<
      (
        actionId: string,
        overrides?: ActionOverrides | null,
        fallback?: ActionSnapshot | null,
      ) => ActionExecution
    >(),
  /** Takes the action out of the core's hands, for actions that a page carries out. */
  consumePendingAction:
    request('ai:consume-pending-action')<
      (actionId: string, fallback?: ActionSnapshot | null) => ResultWith<{ readonly action: ActionSnapshot }>
    >(),
  onOpenConversation: listener('ai:open-conversation')<{ readonly conversationId: string }>(),
  onActionProgress: listener('ai:action-progress')<ActionProgress>(),
  /** Notes that were written past the note service, which therefore tells nobody about them. */
  onNotesChanged: listener('ai:notes-changed')<readonly NoteRecord[]>(),
  session: sessionMembers,
} as const;
