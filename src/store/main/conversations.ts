import { errorMessage } from '../../../common/errorMessage';
import type { StreamDraft } from '../../../common/types/ai/aiSession';
import type { ConversationRecord } from '../../../common/types/ai/conversation';
import {
  deleteConversationsApi,
  getConversationApi,
  getConversationsApi,
  saveConversationApi,
} from '../../api/conversations';
import { notifyFailure } from '../../ui/notify/notify';
import { keepWaitingWords, questionIn } from '../waitingWords';
import { makeId } from './makeId';
import type { NoteState } from './notes/noteState';
import type { Slice } from './slice';

export interface AiConversation extends ConversationRecord {
  /** Known only for conversations that began in this page. */
  readonly mode?: 'task-planning' | null;
  /** Its messages are those of the core. Else they have not been read yet. */
  readonly isRead?: boolean;
  /** Of one that has not been read, where it is known. */
  readonly messageCount?: number | null;
}

interface AiStream {
  readonly requestId: string;
  readonly draft: StreamDraft;
}

interface NewChatOptions {
  readonly noteId?: number | string | null;
  readonly title?: string;
  readonly mode?: AiConversation['mode'];
  /** Show it; on unless false. */
  readonly activate?: boolean;
}

/** The conversations with the assistant. What is said in them comes from the core and is never sent back to it. */
export interface Conversations {
  /** The latest first. */
  readonly aiConversations: readonly AiConversation[];
  /** Replies that are still growing, by conversation. */
  readonly aiStreams: Readonly<Record<string, AiStream>>;
  readonly aiActiveConvId: string | null;
  /** The conversation that a note opens, by the note's id. Others may carry the same note. */
  readonly aiNoteConversationMap: Readonly<Record<string, string>>;

  loadAiConversations(): Promise<void>;
  /** What was said is read only once somebody looks at it. */
  aiReadConversation(id: string): Promise<void>;
  aiSetActiveConv(id: string | null): void;
  /** Answers the id of the new conversation. */
  aiNewChat(options?: NewChatOptions): string;
  /** Answers the id of the note's conversation, which is begun if need be; without a note, of the active one. */
  aiEnsureNoteChat(noteId?: number | string | null, options?: Omit<NewChatOptions, 'noteId'>): string;
  /** Shows the conversation, and its note. Without one the open note stays. */
  aiSwitchConv(id: string): void;
  aiDeleteConvs(ids: readonly string[]): void;
  aiUpdateConv(id: string, changes: Partial<AiConversation>): void;
  /** Takes in a conversation that the core has pushed. */
  aiApplyConversation(conversation: ConversationRecord): void;
  aiSetStream(id: string, stream?: AiStream | null): void;
}

export const createConversations: Slice<Conversations, Pick<NoteState, 'notes' | 'selectedNoteId'>> = (
  set,
  get,
) => {
  const bind = (noteId: string | null, id: string) =>
    noteId ? { aiNoteConversationMap: { ...get().aiNoteConversationMap, [noteId]: id } } : {};

  const remove = (ids: readonly string[]) => {
    for (const conversationId of ids) keepWaitingWords(questionIn({ conversationId }), '');
    set(({ aiConversations, aiActiveConvId, aiNoteConversationMap }) => {
      const left = aiConversations.filter(({ id }) => !ids.includes(id));
      const bindings = Object.entries(aiNoteConversationMap).filter(([, id]) => !ids.includes(id));
      const isActiveLeft = aiActiveConvId === null || !ids.includes(aiActiveConvId);
      return {
        aiConversations: left,
        aiNoteConversationMap: Object.fromEntries(bindings),
        aiActiveConvId: isActiveLeft ? aiActiveConvId : (left[0]?.id ?? null),
      };
    });
  };

  return {
    aiConversations: [],
    aiStreams: {},
    aiActiveConvId: null,
    aiNoteConversationMap: {},

    loadAiConversations: async () => {
      try {
        const answer = await getConversationsApi();
        const heads = Array.isArray(answer) ? answer : [];
        const known = new Map(get().aiConversations.map((conversation) => [conversation.id, conversation]));
        const list = heads.map((head): AiConversation => {
          const { messages = [], isRead = false, updatedAt } = known.get(head.id) ?? {};
          return { ...head, messages, isRead: isRead && updatedAt === head.updatedAt };
        });
        set({
          aiConversations: list.toSorted((one, other) => (other.updatedAt ?? 0) - (one.updatedAt ?? 0)),
        });
      } catch (error) {
        console.warn('[Store] 加载 AI 会话失败:', errorMessage(error));
      }
    },

    aiReadConversation: async (id) => {
      const before = get().aiConversations.find((conversation) => conversation.id === id);
      if (!before || before.isRead) return;
      try {
        const conversation = await getConversationApi(id);
        // The core may have pushed a newer state meanwhile.
        const isWaited = get().aiConversations.some((other) => other.id === id && !other.isRead);
        if (isWaited) get().aiApplyConversation(conversation ?? before);
      } catch (error) {
        notifyFailure(error, '读取对话失败', () => void get().aiReadConversation(id));
      }
    },

    aiSetActiveConv: (aiActiveConvId) => set({ aiActiveConvId }),

    aiNewChat: ({ noteId, title, mode = null, activate = true } = {}) => {
      const now = Date.now();
      const note = noteId == null ? null : String(noteId);
      const conversation: AiConversation = {
        id: makeId(),
        title: title || '新对话',
        noteId: note,
        source: mode === 'task-planning' ? mode : note ? 'note' : 'general',
        messages: [],
        createdAt: now,
        updatedAt: now,
        mode,
        isRead: true,
      };
      set(({ aiConversations, aiActiveConvId }) => ({
        aiConversations: [conversation, ...aiConversations],
        aiActiveConvId: activate ? conversation.id : aiActiveConvId,
        ...bind(note, conversation.id),
      }));
      saveMetadata(conversation);
      return conversation.id;
    },

    aiEnsureNoteChat: (noteId, options = {}) => {
      const { aiActiveConvId, aiNoteConversationMap, aiNewChat } = get();
      if (noteId == null) return aiActiveConvId ?? aiNewChat(options);
      const note = String(noteId);
      const known = findNoteChat(get(), note);
      if (!known) return aiNewChat({ ...options, noteId: note });
      set({
        aiActiveConvId: options.activate === false ? aiActiveConvId : known.id,
        ...(known.id === aiNoteConversationMap[note] ? {} : bind(note, known.id)),
      });
      return known.id;
    },

    aiSwitchConv: (id) => {
      const noteId = get().aiConversations.find((conversation) => conversation.id === id)?.noteId ?? null;
      const { notes, selectedNoteId } = get();
      const note = notes.find((other) => String(other.id) === noteId);
      set({ aiActiveConvId: id, selectedNoteId: note?.id ?? selectedNoteId, ...bind(noteId, id) });
    },

    aiDeleteConvs: (list) => {
      const ids = Array.isArray(list) ? [...new Set(list.filter(Boolean))] : [];
      if (ids.length === 0) return;
      remove(ids);
      sendLater(() => deleteConversationsApi(ids), '[Store] 批量删除 AI 会话失败:');
    },

    aiUpdateConv: (id, changes) => {
      const conversation = get().aiConversations.find((other) => other.id === id);
      if (!conversation) return;
      const updated = { ...conversation, ...changes, updatedAt: Date.now() };
      set(({ aiConversations }) => ({
        aiConversations: aiConversations.map((other) => (other === conversation ? updated : other)),
      }));
      saveMetadata(updated);
    },

    aiApplyConversation: (conversation) => {
      if (!conversation?.id) return;
      set(({ aiConversations }) => {
        const position = aiConversations.findIndex(({ id }) => id === conversation.id);
        const before = aiConversations[position];
        const read = { ...before, ...conversation, isRead: true };
        const known = before && countMessages(before);
        // The latest come first. What merely changes in one moves nothing under the pointer.
        const isLater = known != null && read.messages.length > known;
        const others = () => aiConversations.filter((other) => other !== before);
        return {
          aiConversations: !before || isLater ? [read, ...others()] : aiConversations.with(position, read),
        };
      });
    },

    aiSetStream: (id, stream) => {
      if (!id) return;
      const { aiStreams } = get();
      const others = Object.entries(aiStreams).filter(([other]) => other !== id);
      set({ aiStreams: stream ? { ...aiStreams, [id]: stream } : Object.fromEntries(others) });
    },
  };
};

/** The one in which the note was last talked about here, or in a window of its own. */
export function findNoteChat(
  {
    aiConversations,
    aiNoteConversationMap,
  }: Pick<Conversations, 'aiConversations' | 'aiNoteConversationMap'>,
  note: string,
): AiConversation | undefined {
  const bound = aiConversations.find(({ id }) => id === aiNoteConversationMap[note]);
  return bound ?? aiConversations.find(({ noteId }) => noteId === note);
}

/** How much was said, where that is known. */
export function countMessages({ messages, isRead, messageCount }: AiConversation): number | null | undefined {
  return isRead ? messages.length : messageCount;
}

/** Never the messages: those of the core are newer. */
function saveMetadata(conversation: AiConversation): void {
  if (!conversation.id) return;
  const metadata = conversationHead(conversation);
  sendLater(() => saveConversationApi(metadata), '[Store] 持久化 AI 会话失败:');
}

/** All but what was said. */
export function conversationHead({ id, title, noteId, source, createdAt, updatedAt }: AiConversation) {
  return {
    id,
    title: title ?? '',
    noteId: noteId ?? null,
    source: source ?? (noteId ? 'note' : 'general'),
    createdAt: createdAt ?? null,
    updatedAt: updatedAt ?? null,
  };
}

/** The page goes on at once. What the core could not write shows again with the next load. */
function sendLater(send: () => Promise<unknown>, failure: string): void {
  Promise.resolve()
    .then(send)
    .catch((error) => console.warn(failure, errorMessage(error)));
}
