import type { ConversationMetadata } from '../../common/types/ai/conversation';
import { invokeChannel } from './bridge';

export const getConversationsApi = () => invokeChannel('conversation:get-all');
export const getConversationApi = (id: string) => invokeChannel('conversation:get', id);
/** Title, note and source only: messages are written by the core alone. */
export const saveConversationApi = (conversation: ConversationMetadata) =>
  invokeChannel('conversation:save', conversation);
export const deleteConversationsApi = (ids: readonly string[]) =>
  invokeChannel('conversation:delete-many', ids);
