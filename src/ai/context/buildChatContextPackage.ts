import type { ContextPackage } from '../../../common/types/ai/contextPackage';
import type { PageNote } from '../../../common/types/notes/note';
import { withPageLocation } from '../../utils/pageLocation';
import { buildContextPackage } from './buildContextPackage';
import { fetchOpenTodos } from './contextTodos';
import { detectContextScope, type ScopeQuery } from './detectContextScope';

interface ChatContextRequest extends ScopeQuery {
  /** Asked only when notes go with the request. */
  readonly readNotes: () => Promise<readonly PageNote[]>;
}

/** What goes with one message. Never memories: the core recalls those itself. */
export async function buildChatContextPackage(request: ChatContextRequest): Promise<ContextPackage> {
  const scope = detectContextScope(request);
  const [notes, todos] = await Promise.all([
    scope.contextEnabled.relatedNotes ? request.readNotes() : [],
    scope.contextEnabled.todos ? fetchOpenTodos() : [],
  ]);
  const context = buildContextPackage({ ...scope, notes, todos, query: request.query });
  return withPageLocation(context, request.location);
}
