/*
 * Checks the title and the line below it together, since the second leaves out what a made title
 * has already shown.
 */
import { expect, it } from 'vitest';
import { hasMeaningfulTitle, isPlaceholderTitle, noteDisplayTitle, notePreviewSnippet } from './noteTitles';

/**
 * Previews are cached by id, so a new id gives each note its own entry.
 */
let id = 0;
const note = (title: string, content: string) => ({ id: ++id, title, content });

// Nine characters of "Meeting notes of today" end at "Meeting n"; the broken word is completed to
// "Meeting notes", and the snippet goes on with "of today".
it.each([
  [note('计划', '# 正文'), '计划', '正文'],
  [note('Untitled', '一二三四五六七八九 十十一'), '一二三四五六七八九...', '十十一'],
  [note('', '一二三四五六七八九'), '一二三四五六七八九', null],
  [note('', 'Meeting notes of today'), 'Meeting notes...', 'of today'],
  [note('', '周四开会 Documents'), '周四开会 Documents', null],
  // The emoji takes two places, of which only one is left in the title.
  [note('', '12345678😀90'), '12345678...', '😀90'],
  [note('', ''), '未命名笔记', '空笔记'],
  [note('', '<br>'), '未命名笔记', null],
  [
    { ...note('', '{"elements":[{"type":"line"}]}'), note_type: 'whiteboard' as const },
    '画布笔记',
    '画布笔记 · 1 个元素',
  ],
])('shows %j in lists', (listed, title, snippet) => {
  expect(noteDisplayTitle(listed)).toBe(title);
  expect(notePreviewSnippet(listed)).toBe(snippet);
});

it('cuts the line below the title', () => {
  // The title "a" is the note's own, so nothing is skipped before the cut.
  expect(notePreviewSnippet(note('a', 'x'.repeat(300)))).toHaveLength(100);
});

it('lets the assistant name more notes than lists take for untitled', () => {
  expect(hasMeaningfulTitle({ title: '未命名' })).toBe(true);
  expect(isPlaceholderTitle(' 未命名 ')).toBe(true);
  expect(isPlaceholderTitle(undefined)).toBe(true);
  expect(isPlaceholderTitle('计划')).toBe(false);
});
