/*
 * Offers the configured language model and the long-term memory as MCP tools. A chat goes straight
 * to the AI service, while both memory tools first ask for a memory service, which may be missing.
 * A missing memory is not thrown as an error but answered with success false, so a client gets a
 * normal result in either case. All memories are written and searched under the one
 * MEMORY_USER_ID, whichever client calls.
 */
import { isRecord } from '../../../../common/isRecord';
import { MEMORY_USER_ID } from '../../../../common/memoryUser';
import type { ChatMessage, ChatOptions } from '../../../../common/types/ai/ai';
import { textOf, wholeNumber } from '../../../utils/givenValues';
import { fields, list, number, text } from '../../aichat/tools/definitions/parameters';
import type { McpServices, McpTool } from '../types';

const NO_MEMORY = { success: false, message: 'Mem0 功能未启用（精简版 MCP Server）' } as const;

const MESSAGE = fields({
  role: { type: 'string', enum: ['user', 'assistant', 'system'] },
  content: { type: 'string' },
});

/** The user's language model and the long-term memory. */
export const ASSISTANT_TOOLS: readonly McpTool[] = [
  {
    name: 'ai_chat',
    asks: true,
    description: '使用 Zezar 配置的 AI 进行对话',
    properties: {
      messages: list(MESSAGE, '对话消息数组'),
      temperature: number('AI 温度参数（0-2）'),
      maxTokens: number('最大 token 数'),
    },
    required: ['messages'],
    // A missing or empty list stops here, before the model is asked. Temperature and maxTokens are
    // passed on as they came, also when undefined.
    run: ({ messages, temperature, maxTokens }: ChatOptions & { messages: ChatMessage[] }, { aiService }) => {
      if (!Array.isArray(messages) || messages.length === 0)
        throw new Error('messages 须是列表，至少有一条消息');
      return aiService.chat(messages, { temperature, maxTokens });
    },
  },
  {
    name: 'add_memory',
    description: '添加记忆到 Mem0（支持对话消息或纯文本）',
    properties: {
      messages: {
        description: '消息内容（可以是字符串或消息数组）',
        anyOf: [{ type: 'string' }, { type: 'array', items: MESSAGE }],
      },
      metadata: { type: 'object', description: '元数据（如 category, timestamp 等）' },
    },
    required: ['messages'],
    run: addMemory,
  },
  {
    name: 'search_memories',
    asks: true,
    description: '搜索相关记忆',
    properties: { query: text('搜索查询'), limit: number('返回结果数量（默认5）') },
    required: ['query'],
    run: searchMemories,
  },
];

/**
 * The service from the start wins. Without it startMemory is asked anew on each call, as nothing
 * is kept here, and the result is undefined if that is missing too or finds nothing.
 */
async function findMemory({ mem0Service, startMemory }: McpServices) {
  return mem0Service ?? startMemory?.();
}

async function addMemory(args: { messages?: unknown; metadata?: unknown }, services: McpServices) {
  const mem0Service = await findMemory(services);
  if (!mem0Service) return { ...NO_MEMORY, error: 'Mem0Service not available' };
  const { messages, metadata } = args;
  // A conversation becomes one text with a line for each message: a user's "hi" turns into "user:
  // hi". Anything but a list is read as a single text.
  const content = Array.isArray(messages) ? messages.map(toLine).join('\n') : textOf(messages);
  const added = await mem0Service.addMemory(MEMORY_USER_ID, content, {
    metadata: isRecord(metadata) ? metadata : {},
  });
  if (!added.success) return { success: false, message: '添加记忆失败', data: {} };
  const { id, cutTo } = added;
  // A shortened memory still counts as a success, so the message is the only place where the
  // client learns how much was kept.
  const message = cutTo ? `记忆已添加，但只保存了前 ${cutTo} 个字` : '记忆已添加';
  return { success: true, message, data: { id } };
}

/**
 * Takes unknown because the schema also allows free text and nothing here has checked the items. A
 * bare text in the list stays without a role.
 */
function toLine(message: unknown): string {
  return isRecord(message) ? `${textOf(message.role)}: ${textOf(message.content)}` : textOf(message);
}

async function searchMemories(args: { query?: unknown; limit?: unknown }, services: McpServices) {
  const mem0Service = await findMemory(services);
  if (!mem0Service) return { ...NO_MEMORY, data: [] };
  const limit = wholeNumber(args.limit, { fallback: 5 });
  return {
    success: true,
    data: await mem0Service.searchMemories(MEMORY_USER_ID, textOf(args.query), { limit }),
  };
}
