import type { BridgeEvents } from '../../../../common/bridge';
import { WARNING_SIGN } from '../../../../common/chat/messageModel';
import { readPictureAddress } from '../../../../common/chat/pictureAddress';
import { errorMessage } from '../../../../common/errorMessage';
import type {
  AssistantMessage,
  ContentPart,
  ConversationMetadata,
  DisplayMessage,
  UserContent,
} from '../../../../common/types/ai/conversation';
import type {
  ConversationDAO,
  ConversationTurn,
  ConversationWithTranscript,
} from '../../../dao/ConversationDAO';
import { getInstance } from '../../../dao/DatabaseManager';
import type { AIService } from '../../aiService/AIService';
import { toImageContent } from '../../llm/messages';
import type { AgentMessage, ImageBlock, ModelDescription, TextBlock } from '../../llm/types';
import { currentModel } from '../currentModel';
import { fromDisplayMessages, readTranscript } from './transcript';

/** How long a refused save waits for its next try. */
const PAUSE_MS = 5000;

export type SessionBroadcast = <Channel extends 'ai:session-conversation' | 'ai:session-stream'>(
  channel: Channel,
  payload: BridgeEvents[Channel],
) => void;

/**
 * The records of the conversations, and every save told to the windows. Nothing here waits, and no caller may between
 * a load and its save: cards of a conversation change while one of its turns runs.
 */
export class StoredConversations {
  /** What the database has refused. */
  private readonly unsaved = new Map<string, ConversationWithTranscript>();
  private timer?: NodeJS.Timeout;

  constructor(
    private readonly dao: ConversationDAO,
    private readonly aiService: AIService,
    private readonly broadcast: SessionBroadcast,
  ) {}

  load(id: string): ConversationWithTranscript | null {
    const stored = this.dao.getById(id, { withTranscript: true });
    return stored && (this.unsaved.get(id) ?? stored);
  }

  loadOrCreate(metadata: ConversationMetadata): ConversationWithTranscript {
    return this.load(metadata.id) ?? { ...this.dao.upsert(metadata), transcript: null };
  }

  listWithRunningWork(): ConversationWithTranscript[] {
    return this.dao.findIdsWithRunningWork().flatMap((id) => this.load(id) ?? []);
  }

  save(id: string, turn: ConversationTurn): void {
    const { title, transcript } = this.unsaved.get(id) ?? {};
    const saved = this.dao.saveSession(id, {
      ...turn,
      title: turn.title ?? title,
      transcript: turn.transcript ?? transcript ?? undefined,
    });
    this.unsaved.delete(id);
    if (saved) this.tell(saved);
  }

  /** For what nobody could say again. Refused, it is shown with the reason, and saved as soon as that can be done. */
  keep(id: string, turn: ConversationTurn): void {
    try {
      this.save(id, turn);
    } catch (error) {
      const current = this.load(id);
      if (!current) return;
      const { messages, title, transcript } = turn;
      this.unsaved.set(id, {
        ...current,
        updatedAt: Date.now(),
        messages,
        title: title ?? current.title,
        transcript: transcript ?? current.transcript,
      });
      this.tell({ ...current, messages: withNotice(messages, errorMessage(error)) });
      this.saveLater();
    }
  }

  isSaved(id: string): boolean {
    return !this.unsaved.has(id);
  }

  /** Tries once more to save what was refused. */
  saveRest(): void {
    for (const [id, conversation] of this.unsaved) {
      try {
        this.save(id, { ...conversation, updatedAt: conversation.updatedAt ?? undefined });
      } catch {
        // The windows have been told why.
      }
    }
    this.saveLater();
  }

  private saveLater(): void {
    clearTimeout(this.timer);
    if (this.unsaved.size === 0) return;
    const saveInTurn = async () => getInstance().whenWritable(() => this.saveRest());
    // Nobody awaits it, so a failure would end the program.
    this.timer = setTimeout(() => saveInTurn().catch(() => this.saveLater()), PAUSE_MS).unref();
  }

  private tell({ transcript: _staysInTheCore, ...conversation }: ConversationWithTranscript): void {
    this.broadcast('ai:session-conversation', { conversation });
  }

  /** Whether there was a reply to that request. */
  patchReply(
    id: string,
    requestId: string,
    patch: (reply: AssistantMessage) => Partial<AssistantMessage>,
  ): boolean {
    const messages = this.load(id)?.messages ?? [];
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

  /** For the model, which is sent the pictures themselves. */
  withPictures(transcript: readonly AgentMessage[]): AgentMessage[] {
    return transcript.map((message) => {
      if (message.role !== 'user' || typeof message.content === 'string') return message;
      return { ...message, content: message.content.map((block) => this.openBlock(block)) };
    });
  }

  /** The same for a question that is asked again. */
  openQuestion(content: UserContent): UserContent {
    if (!Array.isArray(content)) return content;
    return content.map((part: ContentPart): ContentPart => {
      if (part?.type !== 'image_url') return part;
      return { ...part, image_url: { url: this.dao.pictures.open(part.image_url?.url) } };
    });
  }

  private openBlock(block: TextBlock | ImageBlock): TextBlock | ImageBlock {
    if (block.type !== 'image' || !readPictureAddress(block.data)) return block;
    return toImageContent(this.dao.pictures.open(block.data)) ?? block;
  }

  model(): ModelDescription {
    return currentModel(this.aiService);
  }
}

function withNotice(messages: readonly DisplayMessage[], reason: string): readonly DisplayMessage[] {
  const last = messages.at(-1);
  if (last?.role !== 'assistant') return messages;
  const content = `${last.content}\n\n${WARNING_SIGN} 还没有保存：${reason}`;
  return messages.with(-1, { ...last, content });
}
