import { isRecord } from '../../../../common/isRecord';
import { parseTags } from '../../../../common/parseTags';
import type { ImportedNote } from '../../../../common/types/files/noteTransfer';
import { toStoredTime } from '../../../utils/files/fileTimes';
import { onWritersClock } from '../../../utils/time/timeText';
import { escapeLine } from '../../documents/textUtils';

/** A value under the name that the file gives it. Several can have one name, or none. */
type Field = readonly [name: string, value: unknown];

/** What programs call the parts of a note, the usual names first. Blanks, "_" and "-" in a name don't count. */
const NAMES = {
  title: ['title', '标题', '题目', '主题', 'subject', '名称', 'name'],
  content: ['content', '内容', '正文', 'text', 'body', 'textcontent', 'markdown', '笔记内容', '笔记'],
  tags: ['tags', '标签', 'tag', 'labels', 'label', '关键词', 'keywords'],
  category: ['category', '分类'],
  created: ['createdat', '创建时间', 'created', 'createdtime', '创建日期', 'date', '日期', 'time', '时间'],
  updated: ['updatedat', '更新时间', 'updated', 'modified', 'modifiedat', '修改时间', '更新日期', '修改日期'],
} as const;

/** Makes a note of fields that any program may have named. What has no place of its own stands in the text. */
export function readFields(fields: readonly Field[]): ImportedNote {
  const others = fields.filter(([, value]) => !isEmpty(value));
  const take = <Value>(part: keyof typeof NAMES, read: (value: unknown) => Value | undefined) => {
    for (const wanted of NAMES[part]) {
      for (const [index, [name, value]] of others.entries()) {
        const found = toKey(name) === wanted ? read(value) : undefined;
        if (found === undefined) continue;
        others.splice(index, 1);
        return found;
      }
    }
    return undefined;
  };

  const note = { title: take('title', asText), content: take('content', asText), tags: take('tags', asTags) };
  // In a list of expenses, the day is more than the day on which a note was written.
  const ofTable = names(fields, 'content') ? undefined : [...others];
  const rest = {
    category: take('category', asText),
    created_at: take('created', asTime),
    updated_at: take('updated', asTime),
  };
  const lines = (ofTable ?? others).map(([name, value]) => describe(name, value));
  return { ...note, ...rest, content: [note.content ?? [], lines.join('\n') || []].flat().join('\n\n') };
}

export function isNote(fields: readonly Field[]): boolean {
  return names(fields, 'title') || names(fields, 'content');
}

function names(fields: readonly Field[], part: 'title' | 'content'): boolean {
  const known: readonly string[] = NAMES[part];
  return fields.some(([name]) => known.includes(toKey(name)));
}

function toKey(name: string): string {
  return name.toLowerCase().replace(/[\s_-]/g, '');
}

function isEmpty(value: unknown): boolean {
  return (value ?? '') === '' || (Array.isArray(value) && value.length === 0);
}

function asText(value: unknown): string | undefined {
  return typeof value === 'string' || typeof value === 'number' ? String(value) : undefined;
}

function asTags(value: unknown): readonly string[] | undefined {
  // Spreadsheets keep them in one cell, often parted by other signs than here.
  if (typeof value === 'string')
    return parseTags(value.includes(',') ? value : value.replace(/[;；，、]/g, ','));
  const tags = Array.isArray(value) ? value.map((tag) => (isRecord(tag) ? tag.name : tag)) : [];
  return tags.length > 0 && tags.every((tag) => typeof tag === 'string') ? parseTags(tags) : undefined;
}

/** Only what the note will keep: a day that is still to come stays in the text. */
function asTime(value: unknown): string | number | undefined {
  if (typeof value !== 'string' && typeof value !== 'number') return undefined;
  const isInSeconds = typeof value === 'number' && value < 1e11;
  const time = isInSeconds ? value * 1000 : value;
  if (!toStoredTime(time)) return undefined;
  return typeof time === 'string' ? onWritersClock(time) : time;
}

function describe(name: string, value: unknown): string {
  const text = typeof value === 'object' ? JSON.stringify(value) : String(value);
  const lines = (name ? `${name}：${text}` : text).split(/\r\n?|\n/);
  return lines.map(escapeLine).join('\n');
}
