/*
 * Builds the two messages for the extraction model: fixed rules, then the data of this turn. The
 * second holds the known memories, the user's text and whether the request is explicit.
 */
import { cutText } from '../../../../common/cutText';
import type { ChatMessage } from '../../../../common/types/ai/ai';
import type { MemoryItem } from '../../../../common/types/ai/memory';

/**
 * Limits only what the model reads; isWarranted looks for the evidence in the uncut text.
 */
const USER_TEXT_CHARS = 1500;

/**
 * The JSON fields named here are those that readOperation reads, and 0.9 is also its least
 * confidence. Change both sides together.
 */
const INSTRUCTION = `你是严格、克制的长期记忆管理员。默认不保存；只有明确、稳定、未来多次对话都会有用的信息才允许进入记忆。

只保留：用户明确表达的长期回答偏好、稳定身份职业和长期习惯。用户明确要求记住、更正或忘掉的信息按其意图处理。
不要记：这次任务的要求、产品界面修改、代码调整、临时排错、近期进度、截止时间、预算、助手给出的建议、笔记或引用中的内容、推断、敏感信息。不要把“这个按钮改蓝色”泛化成用户长期喜欢蓝色。“别忘了明天买牛奶”是提醒，“别忘了写上日期”是对这次回答的要求，都不是要求记忆。

规则：
- 用户明确要求记住时，他说的每个事实各写一条，一个也不要漏；其他情况最多 1 条，宁可空数组。已有记忆覆盖的内容不再保存，不要为换一种措辞而更新。
- 仅依据用户本轮亲口表达的内容；助手回答、上一轮与引用资料都不能作为新事实依据。
- 未明确要求记忆时，必须同时提供 durable:true、confidence>=0.9，以及 evidence（本轮用户原话的连续片段），缺一不可。
- layer 只能是 profile（身份、长期偏好、习惯）或 semantic（用户明确要求保存的长期事实）。不要自动记录近况。
- update 仅用于事实确实发生变化；delete 仅在本轮用户明确要求忘掉或删除时允许。
- 内容用第三人称“用户……”，每条只写一个事实，不超过60字。

只输出JSON：{"operations":[{"op":"add","layer":"profile","content":"...","durable":true,"confidence":0.95,"evidence":"用户本轮原话"}]}。update/delete须给出已有记忆id，没有合适内容输出{"operations":[]}。`;

/** The assistant's reply is not in it: that is no source of facts. */
export function writeExtractionRequest(
  userText: string,
  isExplicit: boolean,
  known: readonly MemoryItem[],
): ChatMessage[] {
  // Gives lines like "[12] (profile) 用户喜欢简洁". The model must send that id back to update or delete
  // the entry.
  const memories = known.map(({ id, memory_layer, content }) => `[${id}] (${memory_layer}) ${content}`);
  const lines = [
    '已有相关记忆：',
    memories.join('\n') || '（无）',
    '',
    '本轮对话：',
    `用户本轮：${cutText(userText, USER_TEXT_CHARS)}`,
    `是否明确要求记忆：${isExplicit ? '是' : '否'}`,
  ];
  return [
    { role: 'system', content: INSTRUCTION },
    { role: 'user', content: lines.join('\n') },
  ];
}
