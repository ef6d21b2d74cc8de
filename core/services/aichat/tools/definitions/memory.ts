/*
 * Describes to the model the tools for long-term memories. Searching goes by meaning and listing
 * by latest change; an update needs an id, which the list supplies.
 */
import { fields, number, PAGE, text } from './parameters';

/**
 * Both writing tools are tied to an explicit wish in the user's current turn, so that the model
 * does not store or rewrite memories on its own.
 */
export const MEMORY_TOOLS = {
  search_memory: {
    description: '按语义搜索已保存的长期记忆，找出与查询相关的条目。',
    parameters: fields(
      { query: text('要查找的内容'), limit: number('返回条数，默认 5，最多 20'), page: PAGE },
      ['query'],
    ),
  },
  add_memory: {
    description:
      '保存一条长期记忆，会生成确认卡。只在用户本轮明确要求记住某件事时调用。不要主动保存临时任务、代码或界面调整、项目进度和一次性请求，也不要从聊天里大范围挖掘记忆。',
    parameters: fields(
      {
        content: text('要记住的内容，写成一句脱离上下文也能读懂的话'),
        category: text('类别，如 preference、fact、habit，默认 general'),
      },
      ['content'],
    ),
  },
  update_memory: {
    description:
      '替换一条已有记忆的内容，会生成确认卡。只在用户本轮明确要求更正或更新已有记忆时调用；不要因为说法不同或新的临时请求而改写记忆。',
    parameters: fields({ id: number('记忆 id，可用 list_memories 查到'), content: text('新的内容') }, [
      'id',
      'content',
    ]),
  },
  list_memories: {
    description: '列出已保存的记忆，最近更新的在前。用户想查看记忆库，或询问记忆库里有没有内容时调用。',
    parameters: fields({ limit: number('返回条数，默认 20'), category: text('只列出这个类别') }),
  },
};
