/*
 * Checks the text that buildContextSection makes of a context package: when it is empty, how its
 * parts are ordered and worded, and where long content is cut. Most expectations spell out the
 * exact text, so a change of wording there must be made here too.
 */
import { expect, test } from 'vitest';
import { buildContextSection } from './contextSection';

const withNote = (currentNote: object) => buildContextSection({ currentNote });

// Covers a place without a label, a string where a list belongs, an empty list and a key that is
// not read.
test.each([
  undefined,
  {},
  { location: {}, relatedNotes: 'none', todayTodos: [], appSettings: { theme: 'dark' } },
])('%j gives no section', (context) => expect(buildContextSection(context)).toBe(''));

test('every part has its place and its form', () => {
  // The parts are given in another order than expected below, which shows that the function sets
  // the order. A score of 0 still appears as 0%, while a missing one leaves nothing.
  const section = buildContextSection({
    taskInstruction: '请规划。',
    memories: [
      { memory_layer: 'profile', content: ' 早起 ', stalenessLabel: '较旧', score: 0.456 },
      { content: '甲', score: 0 },
      { content: '乙' },
    ],
    todayTodos: [
      { id: 3, content: '交稿', due_date: '2026-01-01', isOverdue: true },
      { id: 4, content: '散步' },
    ],
    relatedNotes: [
      {
        id: 2,
        title: '旧稿',
        timeLabel: '去年',
        stalenessLabel: '可能过时',
        excerpt: '摘录',
        content: '正文',
      },
      { id: 5, content: '正文' },
    ],
    currentNote: { id: 1, timeLabel: '今天', stalenessLabel: '', tags: 'a,b', content: ' 你好\n' },
    location: { label: '笔记', noteOpen: true },
  });
  expect(section).toMatch(/^\n\n## 本次对话自动上下文\n[^\n]+\n\n###/);
  // The leading blank line gives an empty first piece and the heading with its introduction the
  // second, so the parts begin at index 2.
  expect(section.split('\n\n').slice(2)).toEqual([
    '### 用户当前位置\n笔记页面，正在查看下面的笔记。',
    '### 当前笔记\nID: 1\n标题: 未命名\n类型: markdown\n时间: 今天\n标签: a,b\n内容:\n你好',
    '### 相关笔记候选\n1. [#2] 旧稿（去年，可能过时）：摘录\n2. [#5] 未命名（时间未知）：正文',
    '### 今日/近期待办\n1. [#3] 交稿（截止: 2026-01-01，已过期）\n2. [#4] 散步',
    '### 相关长期记忆\n1. [profile] 早起（较旧） · 相关度 46%\n2. 甲 · 相关度 0%\n3. 乙',
    '请规划。',
  ]);
});

test('a note that is not on the screen is called so', () => {
  expect(withNote({ visible: false })).toContain(
    '### 最近查看的笔记（用户此刻没有打开，仅供参考）\nID: 未知',
  );
  expect(buildContextSection({ location: { label: '待办', noteOpen: false } })).toContain(
    '待办页面，没有打开任何笔记。',
  );
});

test('one character over the limit turns a note into its preview', () => {
  // The heading and its line break take 5 characters, so 11,995 times "x" follow and the note is
  // exactly at the limit.
  const content = '# 标题\n'.padEnd(12_000, 'x');
  expect(withNote({ content })).toContain(`内容:\n${content}`);
  expect(withNote({ content: `${content}x` })).toContain(
    `规模: 2 行 / 约 12001 字符\n目录大纲:\n  L1  # 标题\n开头预览（前 2 行）:\n${content}x\n结尾预览（后 0 行）:\n\n\u26a0\ufe0f 内容已省略中段。`,
  );
});

test('whatever a page sends, notes and memories keep to their share', () => {
  const content = 'x'.repeat(1_000_000);
  expect(withNote({ note_type: 'whiteboard', content }).endsWith(`内容:\n${'x'.repeat(24_000)}…`)).toBe(true);
  const many = Array(50).fill({ content });
  const section = buildContextSection({ currentNote: { content }, relatedNotes: many, memories: many });
  // Counts each cut run without its ellipsis: first the note, then six related notes, then eight
  // memories.
  expect(section.match(/x+…/g)?.map((cut) => cut.length - 1)).toEqual([
    24_000,
    ...Array(6).fill(360),
    ...Array(8).fill(260),
  ]);
});
