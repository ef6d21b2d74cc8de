import { format, isValid, parseISO } from 'date-fns';
import { cutText } from '../../../common/cutText';
import { isDateAlone } from '../../../common/dueDay';
import type { MemoryChange, ToolArguments } from '../../../common/types/ai/conversation';
import { readRecords, readText } from '../actions/toolArguments';

const REPEAT_UNITS: Readonly<Record<string, string>> = {
  daily: '天',
  weekly: '周',
  monthly: '月',
  yearly: '年',
};
const MEMORY_OP_WORDS: Readonly<Record<string, string>> = { add: '记住', update: '更新', delete: '忘记' };
const MEMORY_SUMMARY_CHARS = 24;
const LISTED_HEADINGS = 8;

/** A time without a zone is local. What is no time stays as the model wrote it. */
export function formatTodoDue(due: string): string {
  const moment = parseISO(due);
  return isValid(moment) ? format(moment, isDateAlone(due) ? 'M/d' : 'M/d HH:mm') : due;
}

export function formatRepeatText({ repeat_type, repeat_interval }: ToolArguments): string {
  const unit = REPEAT_UNITS[readText(repeat_type)];
  const interval = Number(readText(repeat_interval));
  return unit ? `每${interval > 1 ? interval : ''}${unit}` : '';
}

/** That of a todo with those of its subtasks. */
export function todoDescriptions({ description, subtasks }: ToolArguments): string[] {
  return [readText(description), ...readRecords(subtasks).flatMap(todoDescriptions)];
}

export function listHeadings(headings: unknown): string[] {
  if (!Array.isArray(headings)) return [];
  const listed = headings
    .slice(0, LISTED_HEADINGS)
    .map((heading) => readText(heading).replace(/^[#\s]+/, ''));
  return headings.length > LISTED_HEADINGS ? [...listed, '…'] : listed;
}

/** What an edit overwrites beyond the text and a new title. Some models send "" for a field that they mean to leave. */
export function listOverwrittenFields({ title, tags, category }: ToolArguments): string[] {
  const describe = (name: string, value: unknown) => {
    if (value === undefined || value === null) return [];
    const text = Array.isArray(value) ? value.map(readText).join(',') : readText(value);
    return text.trim() ? `${name}改为「${text}」` : `清空${name}`;
  };
  return [title ? [] : describe('标题', title), describe('标签', tags), describe('分类', category)].flat();
}

export function memoryUpdateSummary(changes: readonly MemoryChange[]): string {
  const first = cutText(changes[0]?.content ?? '', MEMORY_SUMMARY_CHARS);
  return changes.length > 1 ? `${first} 等 ${changes.length} 条` : first;
}

export function describeMemoryChange({ op, content, previousContent }: MemoryChange): string {
  const before = op === 'update' && previousContent ? `（原：${previousContent}）` : '';
  return `${MEMORY_OP_WORDS[op] ?? op}：${content}${before}`;
}
