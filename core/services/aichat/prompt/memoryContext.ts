/*
 * Replaces the memories in a context package with those found for this request. The search text is
 * made of the query and the open note's title and tags, and the scene chooses layers and limit.
 * Recall trouble never reaches the caller: it ends in a package without memories.
 */
import { MEMORY_USER_ID } from '../../../../common/memoryUser';
import type { ContextPackage } from '../../../../common/types/ai/contextPackage';
import type { MemoryLayer } from '../../../../common/types/ai/memory';
import type { Mem0Service } from '../../memory/Mem0Service';

interface Strategy {
  readonly layers: readonly MemoryLayer[];
  readonly limit: number;
}

/** The entries for notes and todos serve whiteboards only: a chat gets its notes from the page. */
export const SCENE_LAYER_STRATEGY = {
  chat_panel: { layers: ['profile', 'semantic'], limit: 5 },
  floating_panel: { layers: ['profile', 'semantic'], limit: 4 },
  selection_panel: { layers: ['profile', 'semantic'], limit: 3 },
  whiteboard: { layers: ['semantic', 'artifact'], limit: 3 },
} as const satisfies Record<string, Strategy>;

const QUERY_CHARS = 320;
const RECALL_TOKENS = 1200;

type Memory = Pick<Mem0Service, 'isAvailable' | 'searchMemories'>;

/** A copy of the package with the memories that matter for this request. Those that a page has put in never stay. */
export async function enrichContextPackageWithMemories(
  contextPackage: ContextPackage | null | undefined,
  mem0Service: Memory | null | undefined,
  { query = '', scene }: { readonly query?: string; readonly scene?: string } = {},
): Promise<ContextPackage> {
  // Taken out first, so that none of the returns below can pass on what the page sent.
  const { memories: _sent, ...others } = contextPackage ?? {};
  const note = others.currentNote;
  if (!mem0Service) return others;

  const parts = [query.trim(), note?.title, String(note?.tags ?? '')];
  // Cut after joining, with the query in front: a query of 320 characters leaves no room for title
  // and tags.
  const text = parts.filter(Boolean).join(' ').slice(0, QUERY_CHARS);
  const memories = await recall(mem0Service, text, scene, note && `note:${note.id}`);
  return memories.length > 0 ? { ...others, memories } : others;
}

async function recall(memory: Memory, text: string, scene?: string, exceptSource?: string) {
  // Compares the table's own names only; an unknown or missing scene gets the chat_panel strategy.
  const [, strategy = SCENE_LAYER_STRATEGY.chat_panel] =
    Object.entries(SCENE_LAYER_STRATEGY).find(([name]) => name === scene) ?? [];
  try {
    // Stands inside the try, so an error from isAvailable also ends in an empty list.
    if (!text || !memory.isAvailable()) return [];
    const options = { ...strategy, exceptSource, maxTokens: RECALL_TOKENS };
    // The await is needed: without it a rejected search would slip past the catch.
    return await memory.searchMemories(MEMORY_USER_ID, text, options);
  } catch (error) {
    console.warn('[AI] 记忆召回失败，本轮不带记忆:', error);
    return [];
  }
}
