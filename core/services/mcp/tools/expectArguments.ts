import { fieldsOf } from '../../../../common/isRecord';
import type { McpTool } from '../types';

/** Sent along by the protocol's own rules, and by workflow programs that hand on all they know. */
const CONTEXT_FIELDS = ['_meta', 'sessionId', 'action', 'chatInput', 'toolCallId'];

/**
 * Refuses what a tool would pass over, with the names that it knows: a search for a `query` that is called `keyword` would
 * find nothing. What a text or a number says is for the tool to judge, as models write "3" for 3.
 */
export function expectArguments({ name, properties = {}, alsoReads = [] }: McpTool, args: object): void {
  const known = Object.keys(properties);
  if (known.length === 0) return; // Some clients make one up for a tool that has none.
  const unknown = Object.entries(args).flatMap(([field, value]) =>
    (value ?? '') === '' || [...known, ...alsoReads, ...CONTEXT_FIELDS].includes(field) ? [] : field,
  );
  if (unknown.length > 0)
    throw new Error(`${name} 没有参数 ${unknown.join('、')}，可用的参数有：${known.join('、')}`);

  for (const [field, value] of Object.entries(args)) {
    const { type } = fieldsOf(properties[field]);
    if (type === 'array' && value !== null && !Array.isArray(value)) throw new Error(`${field} 必须是列表`);
    const isPlain = typeof value !== 'object' || value === null || field === 'tags';
    if (!isPlain && typeof type === 'string' && PLAIN_TYPES.has(type))
      throw new Error(`${field} 必须是${PLAIN_TYPES.get(type)}`);
  }
}

const PLAIN_TYPES: ReadonlyMap<string, string> = new Map([
  ['string', '文本'],
  ['number', '数字'],
  ['boolean', ' true 或 false'],
]);
