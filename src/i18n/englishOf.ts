import type { Message } from './lookUp';
import { messagesEnUS } from './messagesEnUS';
import { messagesZhCN } from './messagesZhCN';

const byChinese = new Map<string, Set<string>>();
collect(messagesZhCN, messagesEnUS);

/** What English pages show in place of a Chinese text. Some show it as it is, others have several words for it. */
export function englishOf(chinese: string): readonly string[] {
  return [...(byChinese.get(chinese) ?? [])];
}

function collect(chinese: Message, english: Message | undefined): void {
  if (typeof chinese !== 'string') {
    const counterparts = new Map(Object.entries(english ?? {}));
    for (const [name, child] of Object.entries(chinese)) collect(child, counterparts.get(name));
  } else if (typeof english === 'string') {
    byChinese.set(chinese, (byChinese.get(chinese) ?? new Set()).add(english));
  }
}
