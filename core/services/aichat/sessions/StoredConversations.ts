import type { BridgeEvents } from '../../../../common/bridge';
import type { AssistantMessage, ConversationMetadata } from '../../../../common/types/ai/conversation';
import type {
  ConversationDAO,
  ConversationTurn,
  ConversationWithTranscript,
} from '../../../dao/ConversationDAO';
import type { AIService } from '../../aiService/AIService';
import type { AgentMessage, ModelDescription } from '../../llm/types';
import { currentModel } from '../currentModel';
import { fromDisplayMessages, readTranscript } from './transcript';

export type SessionBroadcast = <Channel extends 'ai:session-conversation' | 'ai:session-stream'>(
  channel: Channel,
  payload: BridgeEvents[Channel],
) => void;

/**
 * The records of the conversations, and every save told to the windows. Nothing here waits, and no caller may between
 * a load and its save: cards of a conversation change while one of its turns runs.
 */
export class StoredConversations {
  constructor(
    private readonly dao: ConversationDAO,
    private readonly aiService: AIService,
    private readonly broadcast: SessionBroadcast,
  ) {}

  load(id: string): ConversationWithTranscript | null {
    return this.dao.getById(id, { withTranscript: true });
  }

  loadOrCreate(metadata: ConversationMetadata): ConversationWithTranscript {
    return this.load(metadata.id) ?? { ...this.dao.upsert(metadata), transcript: null };
  }

  listWithRunningWork(): ConversationWithTranscript[] {
    return this.dao.findIdsWithRunningWork().flatMap((id) => this.load(id) ?? []);
  }

  save(id: string, turn: ConversationTurn): void {
    const saved = this.dao.saveSession(id, turn);
    if (!saved) return;
    const { transcript: _staysInTheCore, ...conversation } = saved;
    this.broadcast('ai:session-conversation', { conversation });
  }

  /** Whether there was a reply to that request. */
  patchReply(
    id: string,
    requestId: string,
    patch: (reply: AssistantMessage) => Partial<AssistantMessage>,
  ): boolean {
    const messages = this.dao.getById(id)?.messages ?? [];
    const index = messages.findIndex(
      (message) => message?.role === 'assistant' && message.metadata?.requestId === requestId,
    );
    const reply = messages[index];
    if (!requestId || reply?.role !== 'assistant') return false;
    this.save(id, { messages: messages.with(index, { ...reply, ...patch(reply) }) });
    return true;
  }

  /** Older conversations have none: theirs is made of what they show. */
  transcriptOf({ transcript, messages }: ConversationWithTranscript): readonly AgentMessage[] {
    return transcript ? readTranscript(transcript) : fromDisplayMessages(messages, this.model());
  }

  model(): ModelDescription {
    return currentModel(this.aiService);
  }
}
