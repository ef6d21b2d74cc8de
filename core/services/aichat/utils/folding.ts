/*
 * Shortens old messages by cutting out the middle of long texts and leaving a marker with the
 * number of characters gone. Tool outputs are parsed first, so that long fields shrink while the
 * JSON around them stays whole; text that is no JSON, or has no known long field, is cut as it
 * stands. Early messages also lose long code blocks and pictures. The functions return new objects
 * and leave their input as it was, and an unchanged object tells the caller that nothing was
 * folded.
 */
import { isRecord } from '../../../../common/isRecord';
import type { ContentPart } from '../../../../common/types/ai/conversation';
import type { HistoryMessage } from '../../llm/types';
import { safeJsonParse } from './safeJsonParse';

type Fields = Readonly<Record<string, unknown>>;

/** A text is left whole when folding would save less than this. */
const LEAST_SAVING = 60;
const OLD_OUTPUT = 'L1历史工具输出已压缩';

const BODY_FIELDS = ['content', 'preview_head', 'preview_tail', 'summary'];
const LIST_FIELDS = ['matches', 'results', 'notes', 'items'];
const ENTRY_FIELDS = ['content', 'snippet', 'excerpt', 'description'];

const CODE_BLOCK = /```[\w-]*\n([\s\S]*?)```/g;
const KEPT_CODE_LINES = 8;

/** Keeps the beginning, which holds the intent, and the end, which holds the conclusion. */
export function compactStringMiddle(text: string, head = 260, tail = 140, label = '已折叠'): string {
  // With the defaults a text of 460 characters stays whole, and one of 461 loses 61.
  const omitted = text.length - head - tail;
  if (omitted <= LEAST_SAVING) return text;
  return `${text.slice(0, head)}\n…[${label} ${omitted} 字符]…\n${text.slice(text.length - tail)}`;
}

/** Shortens the long bodies of an old tool output. Ids, titles and cursors stay, so the model can read again. */
export function compactToolMessageContent(content: string): string {
  if (content.length <= 420) return content;
  const output = safeJsonParse(content);
  // A bare JSON number or string has no fields to keep, so it is cut like plain text.
  if (typeof output !== 'object' || output === null)
    return compactStringMiddle(content, 240, 120, OLD_OUTPUT);

  const shortened = isRecord(output) ? (withoutInstructions(output) ?? foldBodies(output)) : output;
  // Here 380 characters are kept, so JSON of up to 440 without a long known field still goes out
  // whole.
  return shortened === output
    ? compactStringMiddle(content, 260, 120, OLD_OUTPUT)
    : JSON.stringify(shortened);
}

/** Folds a message from early in the conversation. */
export function compactEarlyTurnMessage<Message extends HistoryMessage>(message: Message): Message {
  const { role, content } = message;
  if (role === 'tool') return compactToolMessage(message);
  if (typeof content !== 'string') return { ...message, content: content.map(foldPart) };
  if (content.length <= 520) return message;
  // Code goes first: without its blocks the text may be short enough to keep its middle.
  return { ...message, content: compactStringMiddle(foldCode(content), 280, 180, 'L2历史对话已折叠') };
}

export function compactToolMessage<Message extends HistoryMessage>(message: Message): Message {
  const { role, content } = message;
  if (role !== 'tool' || typeof content !== 'string') return message;
  return { ...message, content: compactToolMessageContent(content) };
}

function withoutInstructions({ success, skill, title, tools, instructions }: Fields): Fields | null {
  // Null hands the output on to foldBodies. Otherwise only the five named fields survive; those
  // that are undefined vanish in JSON.stringify.
  if (!skill || typeof instructions !== 'string' || instructions.length <= 160) return null;
  const note = `[L1已压缩 ${skill} 技能说明（原长 ${instructions.length} 字符），工具已开放]`;
  return { success, skill, title, tools, instructions: note };
}

/** The same object when nothing in it is long. */
function foldBodies(output: Fields): Fields {
  let folded = foldFields(output, BODY_FIELDS, 360, (text, name) =>
    compactStringMiddle(text, 200, 100, `L1字段 ${name} 已压缩`),
  );
  for (const name of LIST_FIELDS) {
    const list = output[name];
    if (!Array.isArray(list)) continue;
    const entries = list.map(foldEntry);
    // Entries are compared by identity, so a list without long texts does not make the output
    // count as changed.
    if (entries.some((entry, index) => entry !== list[index])) folded = { ...folded, [name]: entries };
  }
  return folded;
}

function foldEntry(entry: unknown): unknown {
  if (!isRecord(entry)) return entry;
  return foldFields(entry, ENTRY_FIELDS, 200, (text) => compactStringMiddle(text, 120, 60, 'L1摘要'));
}

function foldFields(
  fields: Fields,
  names: readonly string[],
  longerThan: number,
  fold: (text: string, name: string) => string,
): Fields {
  // Each long field gives one name and value pair, the others nothing. Spreading the pairs over
  // the fields keeps the order of the keys.
  const folded = names.flatMap((name) => {
    const text = fields[name];
    return typeof text === 'string' && text.length > longerThan ? [[name, fold(text, name)]] : [];
  });
  return folded.length > 0 ? { ...fields, ...Object.fromEntries(folded) } : fields;
}

function foldPart(part: ContentPart): ContentPart {
  // A picture goes whatever the length of the message, since its cost does not show in characters.
  if (part.type === 'image_url') return { type: 'text', text: '[L2历史图片已省略]' };
  if (part.text.length <= 500) return part;
  return { ...part, text: compactStringMiddle(part.text, 260, 140, 'L2历史长文本已折叠') };
}

function foldCode(text: string): string {
  return text.replace(CODE_BLOCK, (block, body: string) => {
    // The line break before the closing fence counts as one more line, so a block of eight lines
    // gives 9 and is folded, while one of seven stays.
    const lines = body.split('\n').length;
    return lines > KEPT_CODE_LINES ? `[L2历史代码块已折叠，共 ${lines} 行]` : block;
  });
}
