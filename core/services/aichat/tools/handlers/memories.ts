/*
 * Lets the model search, add, update and list the memories of one fixed user. Each tool first asks
 * whether the engine is available, then turns the loosely typed arguments into clean values, and
 * cuts the engine's answer down to the fields the model needs. Failures come back as an error text
 * in the answer.
 */
import { errorMessage } from '../../../../../common/errorMessage';
import { MEMORY_USER_ID } from '../../../../../common/memoryUser';
import type { ToolArguments } from '../../../../../common/types/ai/conversation';
import { numberOf, textOf, wholeNumber } from '../../../../utils/givenValues';
import { explainExcess, isLayer, resolveLayer } from '../../../memory/layers';
import { chineseDate } from '../../utils/chineseTime';
import type { Tools } from '../types';

export const memoryTools: Tools = {
  async search_memory(args, { mem0Service }) {
    if (!mem0Service?.isAvailable()) return { error: '记忆引擎未启用，无法搜索记忆库' };
    // An empty category becomes undefined, so that it doesn't act as a filter.
    const found = await mem0Service.searchMemories(MEMORY_USER_ID, textOf(args.query), {
      limit: wholeNumber(args.limit, { fallback: 5 }),
      category: textOf(args.category) || undefined,
    });
    if (found.length === 0) return { message: '记忆库中没有找到相关内容', results: [] };
    return found.map(({ id, content, category, memory_layer, score, vecScore }) => ({
      id,
      content,
      category,
      memory_layer,
      score,
      vecScore,
    }));
  },

  async add_memory(args, { mem0Service }) {
    if (!mem0Service?.isAvailable()) return { error: '记忆引擎未启用，无法保存记忆' };
    // Checked before the engine is called, on the same trimmed content and the same category that
    // are then stored.
    const refusal = refuseMemory(args);
    if (refusal) return { success: false, error: refusal };
    const content = textOf(args.content).trim();
    const memoryLayer = isLayer(args.layer) ? args.layer : undefined;
    const options = { category: categoryOf(args), source: 'ai_extract', memoryLayer };
    const added = await mem0Service.addMemory(MEMORY_USER_ID, content, options);
    return added.success
      ? { success: true, id: added.id, content }
      : { success: false, error: '添加记忆失败' };
  },

  async update_memory(args, { mem0Service }) {
    if (!mem0Service?.isAvailable()) return { error: '记忆引擎未启用，无法更新记忆' };
    const id = numberOf(args.id);
    const content = textOf(args.content).trim();
    // An id of 0 counts as missing, too.
    if (!id || content === '') return { error: '记忆ID和新内容不能为空' };
    try {
      const answer = await mem0Service.updateMemory(id, content);
      if (answer.updated) return { success: true, id, content };
      // The engine's own reason goes first. A call that succeeded but updated nothing gets the
      // general message.
      return { error: (!answer.success && answer.error) || `未找到ID为 ${id} 的记忆，或无更新` };
    } catch (error) {
      return { error: `更新失败: ${errorMessage(error)}` };
    }
  },

  async list_memories(args, { mem0Service }) {
    if (!mem0Service?.isAvailable()) return { error: '记忆引擎未启用' };
    const category = textOf(args.category) || undefined;
    // Everything is fetched because artifacts are dropped only afterwards. With a limit of 20
    // here, 20 artifacts could use it up and leave an empty list.
    const all = await mem0Service.getMemories(MEMORY_USER_ID, { limit: Number.MAX_SAFE_INTEGER, category });
    // Notes and todos have tools of their own, and there are many more of them.
    const memories = category ? all : all.filter(({ memory_layer }) => memory_layer !== 'artifact');
    if (memories.length === 0) return { message: '记忆库目前是空的，还没有保存任何内容', memories: [] };
    // Only the shown part is cut: of 35 memories the default shows 20, while total still says 35.
    const shown = memories.slice(0, wholeNumber(args.limit, { fallback: 20 }));
    return {
      total: memories.length,
      memories: shown.map(({ id, content, category, created_at }) => ({
        id,
        content,
        category,
        created_at: chineseDate(created_at),
      })),
    };
  },
};

/** Why nothing can be remembered of such a call, if it can't. */
export function refuseMemory(args: ToolArguments): string | undefined {
  // Undefined means that the content may be stored. How much is too much depends on the layer,
  // which follows from the category and the wished layer.
  const content = textOf(args.content).trim();
  return content === ''
    ? '记忆内容不能为空'
    : explainExcess(content, resolveLayer(categoryOf(args), args.layer));
}

const categoryOf = ({ category }: ToolArguments) => textOf(category) || 'general';
