import { format, isValid, parseISO } from 'date-fns';
import { cutText } from '../../../common/cutText';
import { isDateAlone } from '../../../common/dueDay';
import { isRecord } from '../../../common/isRecord';
import { partTags } from '../../../common/parseTags';
import type { MemoryChange, ToolArguments } from '../../../common/types/ai/conversation';
import { describeRepeatRule, REPEAT_TYPES } from '../../todos/form/repeatRule';
import { parseTags } from '../../utils/notes/tags';
import { readRecords, readText } from '../actions/toolArguments';

const MEMORY_OP_WORDS: Readonly<Record<string, string>> = { add: '记住', update: '更新', delete: '忘记' };
const SUMMARY_CHARS = 24;
const LISTED_HEADINGS = 8;
const LISTED_TASKS = 3;

/** A time without a zone is local. What is no time stays as the model wrote it. */
export function formatTodoDue(due: string): string {
  const moment = parseISO(due);
  return isValid(moment) ? format(moment, isDateAlone(due) ? 'M/d' : 'M/d HH:mm') : due;
}

export function formatRepeatText({ repeat_type, repeat_interval, repeat_days }: ToolArguments): string {
  const type = REPEAT_TYPES.find((known) => known.unit && known.type === repeat_type)?.type;
  if (!type) return '';
  return describeRepeatRule({
    repeat_type: type,
    repeat_interval: Number(readText(repeat_interval)) || 1,
    repeat_days: readText(repeat_days),
  });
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

/** Under what a new note will be found. */
export function listLabels({ tags, category }: ToolArguments): string[] {
  const labels = { 标签: readText(tags), 分类: readText(category) };
  return Object.entries(labels).flatMap(([name, value]) => (value ? `${name}：${value}` : []));
}

/** What goes from a whiteboard when another drawing takes its place, or with a change of some elements. */
export function describeLostElements({ replaced_elements, patch }: ToolArguments): string {
  if (Number(replaced_elements) > 0) return `画布上现有的 ${readText(replaced_elements)} 个元素会被替换`;
  const removed = isRecord(patch) && Array.isArray(patch.remove) ? patch.remove.length : 0;
  return removed > 0 ? `会删去 ${removed} 个元素` : '';
}

/** What an edit does to the tasks of a note whose words it changes or takes out. */
export function describeUnlinked(names: readonly string[] = []): string {
  if (names.length === 0) return '';
  const listed = names.slice(0, LISTED_TASKS).map((name) => `「${cutText(name, SUMMARY_CHARS)}」`);
  const more = names.length > LISTED_TASKS ? `等 ${names.length} 条任务` : '';
  return `${listed.join('')}${more}会断开与待办的关联，待办仍保留`;
}

/** One record of a widget, on one line. */
export function describeRecord(record: ToolArguments): string {
  const fields = Object.entries(record).map(
    ([name, value]) => `${name}：${typeof value === 'string' ? value : JSON.stringify(value)}`,
  );
  return fields.join('，');
}

/** The tags after an edit. */
export function readTags(tags: unknown): readonly string[] {
  return [...new Set(parseTags(partTags(tags)))];
}

/** Those that the note has and the edit leaves out. */
export function listLostTags({ tags, note_tags }: ToolArguments): readonly string[] {
  if (tags === undefined || tags === null) return [];
  const kept = readTags(tags);
  return readTags(note_tags).filter((name) => !kept.includes(name));
}

/** What an edit overwrites beyond the text and a new title. Some models send "" for a field that they mean to leave. */
export function listOverwrittenFields(edit: ToolArguments): string[] {
  const { title, tags, category } = edit;
  const describe = (name: string, value: unknown) => {
    if (value === undefined || value === null) return [];
    const text = Array.isArray(value) ? value.map(readText).join(',') : readText(value);
    return text.trim() ? `${name}改为「${text}」` : `清空${name}`;
  };
  const lostTags = listLostTags(edit).join('、');
  return [
    title ? [] : describe('标题', title),
    describe('标签', tags),
    lostTags ? `去掉标签「${lostTags}」` : [],
    describe('分类', category),
  ].flat();
}

export function memoryUpdateSummary(changes: readonly MemoryChange[]): string {
  const first = cutText(changes[0]?.content ?? '', SUMMARY_CHARS);
  return changes.length > 1 ? `${first} 等 ${changes.length} 条` : first;
}

export function describeMemoryChange({ op, content, previousContent }: MemoryChange): string {
  const before = op === 'update' && previousContent ? `（原：${previousContent}）` : '';
  return `${MEMORY_OP_WORDS[op] ?? op}：${content}${before}`;
}
