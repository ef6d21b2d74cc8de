import type { Conversations } from './conversations';
import { makeId } from './makeId';
import type { Slice } from './slice';

export interface CommandOptions {
  /** False where the user is to complete the prompt. */
  readonly autoSend?: boolean;
  /** The prompt without what it quotes: a quoted text gives no orders. */
  readonly ownText?: string;
  /** They come with the user's own words from another field, and nothing is sent yet. */
  readonly files?: readonly File[];
}

/** What other screens ask of the assistant's, and its floating command center. */
export interface AssistantRequests {
  /** Begin to select messages of a conversation. */
  readonly aiMessageMultiSelectRequest: {
    readonly requestId: string;
    readonly convId: string | null;
    readonly initialIndexes: readonly number[];
  } | null;
  /** Take over a prompt, and send it unless the user is to complete it. */
  readonly aiCommandRequest: {
    readonly requestId: string;
    readonly prompt: string;
    readonly autoSend: boolean;
    readonly ownText?: string;
    readonly files?: readonly File[];
  } | null;
  readonly aiCommandCenterEnabled: boolean;
  /** Never while it is not enabled. */
  readonly aiCommandCenterOpen: boolean;

  setAiCommandCenterEnabled(isEnabled: boolean): void;
  setAiCommandCenterOpen(isOpen: boolean): void;
  aiDispatchCommand(prompt: string, options?: CommandOptions): void;
  aiClearCommandRequest(): void;
  /** Takes the request away. Of two screens that have seen it, only the first is answered true. */
  aiClaimCommandRequest(requestId: string): boolean;
  aiTriggerMessageMultiSelect(convId?: string | null, initialIndexes?: readonly number[]): void;
  aiClearMessageMultiSelectRequest(): void;
}

export const createAssistantRequests: Slice<AssistantRequests, Pick<Conversations, 'aiActiveConvId'>> = (
  set,
  get,
) => ({
  aiMessageMultiSelectRequest: null,
  aiCommandRequest: null,
  aiCommandCenterEnabled: true,
  aiCommandCenterOpen: false,

  setAiCommandCenterEnabled: (isEnabled) =>
    set({
      aiCommandCenterEnabled: Boolean(isEnabled),
      aiCommandCenterOpen: Boolean(isEnabled) && get().aiCommandCenterOpen,
    }),
  setAiCommandCenterOpen: (isOpen) =>
    set({ aiCommandCenterOpen: Boolean(isOpen) && get().aiCommandCenterEnabled }),

  aiDispatchCommand: (prompt, { autoSend = true, ownText, files } = {}) =>
    set({ aiCommandRequest: { requestId: makeId(), prompt, autoSend, ownText, files } }),
  aiClearCommandRequest: () => set({ aiCommandRequest: null }),
  aiClaimCommandRequest: (requestId) => {
    const isWaiting = get().aiCommandRequest?.requestId === requestId;
    if (isWaiting) get().aiClearCommandRequest();
    return isWaiting;
  },

  aiTriggerMessageMultiSelect: (id, initialIndexes = []) => {
    const convId = id || get().aiActiveConvId;
    set({
      aiActiveConvId: convId,
      aiMessageMultiSelectRequest: {
        requestId: makeId(),
        convId,
        initialIndexes: Array.isArray(initialIndexes) ? initialIndexes : [],
      },
    });
  },
  aiClearMessageMultiSelectRequest: () => set({ aiMessageMultiSelectRequest: null }),
});
