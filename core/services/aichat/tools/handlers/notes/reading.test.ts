import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import type { NoteType } from '../../../../../../common/types/notes/note';
import { getUserDataPath } from '../../../../../utils/files/userDataPath';
import { useToolServices } from '../../testTools';
import type { ToolServices } from '../../types';

const { call, noteDAO } = useToolServices();

/**
 * Stores a note and returns the services under which it counts as the open one.
 */
function open(content: string, note_type: NoteType = 'markdown') {
  const note = noteDAO.create({ content, note_type });
  return { getCurrentNote: async () => note };
}

// Every plain object inherits 'constructor', so a careless lookup by name would find something to
// call.
test.each(['create_whiteboard', 'constructor'])('%s is no tool of the core', async (name) => {
  expect(await call(name)).toEqual({ error: `未知工具: ${name}` });
});

test('a search gives pages of excerpts, without the trash', async () => {
  // Each of these notes has 600 characters, which is more than an excerpt holds.
  for (let count = 0; count < 26; count++) noteDAO.create({ content: '苹果'.repeat(300) });
  noteDAO.create({ content: '梨' });
  noteDAO.softDelete(noteDAO.create({ content: '苹果' }).id);
  // A limit of 0 gives the default of 5. The total leaves out the pear note and the deleted one.
  expect(await call('search_notes', { query: '苹果', limit: 0 })).toMatchObject({
    total: 26,
    notes: Array(5).fill({}),
  });
  // The text '99' is read as a number and cut to 20, so page 2 holds the remaining 26 - 20 = 6. An
  // excerpt of 500 characters is the two-character word 250 times.
  expect(await call('search_notes', { query: '苹果', limit: '99', page: 2 })).toMatchObject({
    notes: Array(6).fill({ content: '苹果'.repeat(250), total_chars: 600, has_more: true }),
  });
});

// The emoji takes positions 1 and 2, so a limit of 2 would split it and the slice ends at 3
// instead. An offset equal to the length is still valid and gives empty text, while one more is an
// error.
test.each([
  [{}, { offset: 0, next_offset: 12_000, has_more: true }],
  [{ limit: 2 }, { content: 'a😀', next_offset: 3 }],
  [{ limit: 1e9 }, { next_offset: 24_000 }],
  [{ offset: 29_998 }, { content: 'xx', next_offset: null, has_more: false }],
  [{ offset: 30_000 }, { content: '', has_more: false }],
  [{ offset: 30_001 }, { error: '读取位置超出正文长度', total_chars: 30_000 }],
  [{ id: { id: 1 } }, { error: '笔记不存在或已删除' }],
])('read_note with %j', async (args, expected) => {
  const { id } = noteDAO.create({ content: 'a😀'.padEnd(30_000, 'x') });
  // The id is passed as text, as a model may well do.
  expect(await call('read_note', { id: `${id}`, ...args })).toMatchObject(expected);
});

test.each([
  ['get_current_note', {}, { total_lines: 6 }],
  ['read_current_note', { start_line: 2, line_count: 2 }, { end_line: 3, content: 'b\nC', has_more: true }],
  ['read_current_note', { start_line: 6 }, { end_line: 6, content: 'c', has_more: false }],
  ['read_current_note', { start_line: 7 }, { error: 'start_line 7 超过笔记总行数 6', total_lines: 6 }],
  [
    'search_in_current_note',
    { query: ' A ' },
    { matches: [{ line: 1, context_start: 1, context_end: 4 }], truncated: false },
  ],
  [
    'search_in_current_note',
    { query: 'c', context_lines: 0 },
    { matches: [{ snippet: 'C' }, { snippet: 'c' }] },
  ],
  ['search_in_current_note', { query: 'c', max_matches: 1 }, { matches: [{ line: 3 }], truncated: true }],
  ['search_in_current_note', { query: null }, { error: '搜索关键词不能为空' }],
])('%s with %j', async (name, args, expected) => {
  expect(await call(name, args, open('a\nb\nC\nd\ne\nc'))).toMatchObject(expected);
});

test('lines need an open text note', async () => {
  expect(await call('read_current_note')).toEqual({ error: '当前没有打开的笔记' });
  expect(await call('read_current_note', {}, open('{}', 'whiteboard'))).toEqual({
    error: '画布笔记不支持按行读取',
  });
});

test('a summary asks the model about the range, cut to what it can take', async () => {
  const chat = vi
    .fn<ToolServices['aiService']['chat']>()
    .mockResolvedValueOnce({ success: true, data: { content: '要点', usage: null, finishReason: 'stop' } })
    .mockResolvedValueOnce({ success: false, error: '太频繁' });
  // The middle line is 5 characters longer than the summary accepts.
  const services = { ...open(`a\n${'x'.repeat(30_005)}\nc`), aiService: { chat } };
  const summarize = (args: Record<string, unknown>) => call('summarize_current_note_section', args, services);

  expect(await summarize({ start_line: 2, end_line: 1, focus: '结论' })).toEqual({
    start_line: 2,
    end_line: 2,
    total_lines: 3,
    summary: '要点',
  });
  expect(chat.mock.calls[0]?.[0]).toMatchObject([
    { content: expect.stringContaining('\n关注重点：结论\n') },
    { content: `笔记片段（第 2-2 行，共 3 行）：\n\n${'x'.repeat(30_000)}\n…(已截断 5 字符)` },
  ]);
  expect(await summarize({ end_line: 9 })).toEqual({ error: '太频繁', start_line: 1, end_line: 3 });
});

describe('read_note_image', () => {
  const home = mkdtempSync(path.join(tmpdir(), 'zezar-tools-'));
  beforeAll(() => {
    // Must come before getUserDataPath is called, so that the files land in the temporary folder
    // and not in real user data.
    for (const variable of ['HOME', 'APPDATA']) vi.stubEnv(variable, home);
    const images = path.join(getUserDataPath(), 'images');
    mkdirSync(images, { recursive: true });
    // The capital extension shows that case doesn't matter for the check or for the type in the
    // data URL.
    writeFileSync(path.join(images, 'a.PNG'), 'png');
    // A single byte over the limit.
    writeFileSync(path.join(images, 'large.png'), Buffer.alloc(6 * 1024 * 1024 + 1));
    // Lies beside the picture folder, where the tool must not reach.
    writeFileSync(path.join(images, '..', 'private.png'), 'private');
  });
  afterAll(() => {
    vi.unstubAllEnvs();
    rmSync(home, { recursive: true });
  });

  test.each(['app://images/a.PNG', './images/a.PNG'])('delivers %s', async (given) => {
    expect(await call('read_note_image', { path: ` ${given} ` })).toEqual({
      delivered_image: 'data:image/png;base64,cG5n',
      path: given,
    });
  });

  // The rows follow the order of the checks: folder, file name, extension, existence, size. The
  // .txt row is refused by its extension alone, as no attachments folder is ever created.
  test.each([
    ['private.png', '非法的图片路径'],
    ['../images/a.PNG', '非法的图片路径'],
    ['images/../private.png', '非法的图片文件名'],
    ['images/sub\\a.png', '非法的图片文件名'],
    ['attachments/a.txt', '非图片类型'],
    ['attachments/a.PNG', '图片不存在'],
    ['images/large.png', '图片过大（>6MB）'],
  ])('refuses %s', async (given, error) => {
    expect(await call('read_note_image', { path: given })).toEqual({ error });
  });
});
