import type { ServiceTable } from '../../services/serviceTable';
import { createPassthroughEntries, registerIpcHandlers } from '../helpers';

/** The stored AI conversations; what is said in them comes through the assistant's own channels. */
export function registerConversationHandlers(services: ServiceTable): void {
  registerIpcHandlers(
    createPassthroughEntries(() => services.conversationService, {
      'conversation:get-all': 'getAllConversations',
      'conversation:get': 'getConversation',
      'conversation:save': 'saveConversation',
      'conversation:delete': 'deleteConversation',
      'conversation:delete-many': 'deleteConversations',
    }),
  );
}
