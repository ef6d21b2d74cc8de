import { cutText } from '../cutText';
import { isRecord } from '../isRecord';
import type { TextChange } from '../types/ai/conversation';

const MAX_EDITS = 50;
const FIELDS = new Set(['find', 'replace']);
/** A card holds no more of each text, but can show the rest. */
export const PREVIEW_MAX = 400;
export const PREVIEW_CONTEXT = 40;

interface EditedText {
  readonly content: string;
  readonly changes: readonly TextChange[];
}

/**
 * Replaces the pieces that the edits name and leaves every other character alone. Either all of them apply, or it throws
 * with a text from which a model can correct its call.
 */
export function applyNoteEdits(
  content: string | null | undefined,
  { edits = [], append }: { readonly edits?: unknown; readonly append?: unknown } = {},
  shownChars = PREVIEW_MAX,
): EditedText {
  if (!Array.isArray(edits)) throw new Error('edits 必须是数组');
  if (edits.length > MAX_EDITS) throw new Error(`一次最多 ${MAX_EDITS} 处修改`);

  let text = content ?? '';
  const changes: TextChange[] = [];
  for (const [index, edit] of edits.entries()) {
    const place = locateOnce(text, textField(edit, 'find'), `第 ${index + 1} 处修改`);
    const replacement = textField(edit, 'replace');
    // Taken as none, it would delete the passage.
    if (isRecord(edit) && edit.replace !== undefined && edit.replace !== replacement)
      throw new Error(`第 ${index + 1} 处修改的 replace 必须是文本`);
    // Nor may the new words stand under another name.
    if (isRecord(edit) && edit.replace === undefined && Object.keys(edit).some((name) => !FIELDS.has(name)))
      throw new Error(`第 ${index + 1} 处修改缺少 replace（替换成的内容，删除时是空文本）`);
    changes.push(describeChange(text, place, replacement, shownChars));
    // Not `replace`, which reads "$&" and its like in the new text as patterns.
    text = text.slice(0, place.start) + replacement + text.slice(place.end);
  }
  if (typeof append === 'string' && append.trim() !== '') {
    changes.push(describeChange(text, { start: text.length, end: text.length }, append, shownChars));
    text = continuesTable(text, append)
      ? `${text.trimEnd()}\n${append.trimStart()}`
      : text + separatorAfter(text) + append;
  }
  if (changes.length === 0) throw new Error('没有要应用的修改');
  return { content: text, changes };
}

interface Stretch {
  readonly start: number;
  readonly end: number;
}

function textField(edit: unknown, name: 'find' | 'replace'): string {
  const value = isRecord(edit) ? edit[name] : undefined;
  return typeof value === 'string' ? value : '';
}

function locateOnce(text: string, piece: string, label: string): Stretch {
  if (piece.trim() === '') throw new Error(`${label}缺少 find（要替换的原文）`);
  const exact = findExactly(text, piece);
  const places = exact.length > 0 ? exact : findWithAnySpacing(text, piece);
  if (places.length > 1) {
    throw new Error(`${label}的原文在笔记中出现了 ${places.length} 次，请多带一些上下文使它唯一`);
  }
  const [place] = places;
  if (place) return place;
  throw new Error(
    `${label}的原文在笔记中找不到：「${cutText(piece.trim(), 60)}」。请先用 search_in_current_note 或 read_current_note 确认原文后重试`,
  );
}

/** Places that overlap count too: either of them could be the one that is meant. */
function findExactly(text: string, piece: string): Stretch[] {
  const places: Stretch[] = [];
  for (let start = text.indexOf(piece); start !== -1; start = text.indexOf(piece, start + 1)) {
    places.push({ start, end: start + piece.length });
  }
  return places;
}

/** Models quote words faithfully, and blanks and line breaks less so. */
function findWithAnySpacing(text: string, piece: string): Stretch[] {
  const words = piece.trim().split(/\s+/);
  const pattern = words.map((word) => word.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')).join('\\s+');
  return [...text.matchAll(new RegExp(pattern, 'g'))].map((match) => ({
    start: match.index,
    end: match.index + match[0].length,
  }));
}

function describeChange(
  text: string,
  { start, end }: Stretch,
  replacement: string,
  shownChars: number,
): TextChange {
  return {
    before: cutText(text.slice(start, end), shownChars),
    after: cutText(replacement, shownChars),
    contextBefore: text.slice(Math.max(0, start - PREVIEW_CONTEXT), start),
    contextAfter: text.slice(end, end + PREVIEW_CONTEXT),
  };
}

/** Rows without a head of their own belong to the table above. */
function continuesTable(text: string, append: string): boolean {
  const [first = '', second = ''] = append.trim().split('\n');
  return ROW.test(text.trimEnd().split('\n').at(-1) ?? '') && ROW.test(first) && !HEAD_RULE.test(second);
}

const ROW = /^\s*\|.*\|\s*$/;
const HEAD_RULE = /^[\s|:-]*-[\s|:-]*$/;

function separatorAfter(text: string): string {
  if (text === '' || text.endsWith('\n\n')) return '';
  return text.endsWith('\n') ? '\n' : '\n\n';
}
