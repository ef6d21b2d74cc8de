import type {
  ConversationHead,
  ConversationMetadata,
  ConversationRecord,
} from '../../../common/types/ai/conversation';
import type { ResultEnvelope } from '../../../common/types/result';
import { ConversationDAO } from '../../dao/ConversationDAO';
import { attempt, attemptData } from '../attempt';

/** The pages' way to the stored AI conversations. What is said in them is written elsewhere, never through here. */
export class ConversationService {
  constructor(readonly dao = new ConversationDAO()) {}

  /** Most recently updated first. */
  async getAllConversations(): Promise<ResultEnvelope<readonly ConversationHead[]>> {
    return attemptData('获取 AI 会话', () => this.dao.getHeads());
  }

  async getConversation(id: string): Promise<ResultEnvelope<ConversationRecord | null>> {
    return attemptData('读取 AI 会话', () => {
      this.dao.settlePictures(id);
      return this.dao.getById(id);
    });
  }

  /** Creates an empty conversation, or changes the title, note and source of one. */
  async saveConversation(conversation: ConversationMetadata): Promise<ResultEnvelope<ConversationRecord>> {
    return attempt('保存 AI 会话', () => {
      if (!conversation?.id) return { success: false, error: 'conversation.id 缺失' };
      return { success: true, data: this.dao.upsert(conversation) };
    });
  }

  /** Succeeds for an unknown id as well: pages delete without waiting for the answer. */
  async deleteConversation(
    id: string,
  ): Promise<ResultEnvelope<{ readonly id: string; readonly deleted: boolean }>> {
    return attemptData('删除 AI 会话', () => ({ id, deleted: this.dao.delete(id) }));
  }

  async deleteConversations(ids: readonly string[]): Promise<ResultEnvelope<{ readonly count: number }>> {
    return attemptData('批量删除 AI 会话', () => ({ count: this.dao.deleteMany(ids) }));
  }
}
