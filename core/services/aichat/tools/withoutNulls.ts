import { isRecord } from '../../../../common/isRecord';
import type { ToolArguments } from '../../../../common/types/ai/conversation';

/** The lists whose items are arguments themselves. In a canvas or in a widget's records, null is content. */
const LISTS_OF_ARGUMENTS = new Set(['edits', 'todos', 'subtasks']);

/** Models write null for what they mean to leave out. Taken as a value, it would erase a note. */
export function withoutNulls(args: ToolArguments): ToolArguments {
  const given = Object.entries(args).filter(([, value]) => value !== null && value !== undefined);
  return Object.fromEntries(
    given.map(([name, value]) => [
      name,
      LISTS_OF_ARGUMENTS.has(name) && Array.isArray(value)
        ? value.map((item) => (isRecord(item) ? withoutNulls(item) : item))
        : value,
    ]),
  );
}
