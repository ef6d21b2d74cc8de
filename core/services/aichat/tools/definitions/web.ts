/*
 * Describes the web search to the model, mainly to keep its queries short and few; `count` may be
 * left out.
 */
import { fields, number, text } from './parameters';

export const WEB_TOOLS = {
  web_search: {
    description:
      '联网搜索，返回若干条网页结果（标题、链接、摘要）。问题涉及近期事件、有时效的数据，或你不确定、可能已经过时的事实时使用；根据结果回答，并在合适的地方注明来源。query 必须是精炼的关键词（一般不超过 20 个字），不要把用户的整段请求当作搜索词。复杂的需求拆成几次关键词搜索，同一主题最多搜 2 到 3 次。',
    parameters: fields(
      { query: text('搜索关键词或简短的问题'), count: number('希望返回的结果数，默认取设置里的值') },
      ['query'],
    ),
  },
};
