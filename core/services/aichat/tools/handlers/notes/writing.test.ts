/*
 * Checks creating, editing and batch editing of notes, and saving a document, against a real
 * database. The main concern is what must stay unchanged: fields the model left blank, text and
 * labels the user changed while a proposed edit waited for confirmation, and whole notes when an
 * edit is refused. Most tests create a note, call a tool and read the note back from the DAO.
 */
import { expect, test } from 'vitest';
import type { ToolArguments } from '../../../../../../common/types/ai/conversation';
import { NoteService } from '../../../../notes/NoteService';
import { contentHash } from '../../../execution/noteEdits';
import { useToolServices } from '../../testTools';

const { call, manager, noteDAO } = useToolServices();
const NOTE = { title: '计划', content: '先写，再改。', tags: '工作', category: 'default' };
const EDITS = [{ find: '再改', replace: '再读' }];

test('a new note is stored as it was written, and an empty one is not', async () => {
  // A title of spaces counts as empty.
  expect(await call('create_note', { title: ' ', content: '' })).toEqual({ error: '标题和内容不能为空' });
  // The outer space and the line break of the content must survive, while the full-width comma
  // between the tags becomes a plain one.
  expect(await call('create_note', { title: '题', content: ' 正文\n', tags: 'a，b' })).toMatchObject({
    success: true,
    title: '题',
  });
  expect(noteDAO.findAll().notes).toMatchObject([{ content: ' 正文\n', tags: 'a,b', category: '' }]);
});

test('null leaves a field alone', async () => {
  const { id } = noteDAO.create(NOTE);
  const nulls = { title: null, content: null, tags: null, category: null, edits: null, append: null };
  await call('edit_note', { id, ...nulls });
  expect(noteDAO.findById(id)).toMatchObject(NOTE);
  await call('edit_note', { id, ...nulls, edits: EDITS });
  // The empty tags are the only thing said here, so they are cleared.
  await call('edit_notes', { edits: [{ id, title: null, tags: '' }] });
  expect(noteDAO.findById(id)).toMatchObject({ ...NOTE, content: '先写，再读。', tags: '' });
});

test.each([
  { title: '周会', content: '' },
  { title: '', content: '正文' },
])('a new note can be begun with %j', async (begun) => {
  expect(await call('create_note', begun)).toMatchObject({ success: true });
  expect(noteDAO.findAll().notes).toMatchObject([begun]);
});

// Models often send every field. Next to a real change, an empty text means "not mentioned" and
// must not wipe the field.
test.each([
  [{ append: '补充' }, { content: '先写，再改。\n\n补充' }],
  [{ edits: [{ find: '，再改', replace: '' }] }, { content: '先写。' }],
  [{ title: '新计划' }, { title: '新计划' }],
  [{ tags: '读书' }, { tags: '读书' }],
])('a call that fills in every field changes only %j', async (said, changed) => {
  const { id } = noteDAO.create(NOTE);
  const blanks = { title: '', edits: [], append: '', content: '', tags: '', category: '' };
  await call('edit_note', { id, ...blanks, ...said });
  expect(noteDAO.findById(id)).toMatchObject({ ...NOTE, ...changed });
});

// The counterpart of the test above: an empty text that is the only field sent does clear it.
test.each(['title', 'content', 'tags', 'category'])('%s alone can be taken away', async (name) => {
  const { id } = noteDAO.create(NOTE);
  await call('edit_note', { id, [name]: '' });
  expect(noteDAO.findById(id)).toMatchObject({ ...NOTE, [name]: '' });
});

test('what the user typed while the card waited survives an edit, and stops a rewrite', async () => {
  // The note already holds the user's extra sentence, while the hash below is that of the text the
  // edit was proposed for.
  const { id } = noteDAO.create({ content: `${NOTE.content}新的一句` });
  const proposed = { id, _base_hash: contentHash(NOTE.content) };
  expect(await call('edit_note', { ...proposed, content: '全新' })).toMatchObject({
    success: false,
    error: expect.stringContaining('笔记在确认前已被修改'),
  });
  // The same outdated hash doesn't stop this, as the passage to be replaced is still there.
  await call('edit_note', { ...proposed, edits: EDITS });
  expect(noteDAO.findById(id)?.content).toBe('先写，再读。新的一句');

  // With the hash of the present text the rewrite goes through.
  await call('edit_note', { id, content: '全新', _base_hash: contentHash('先写，再读。新的一句') });
  expect(noteDAO.findById(id)?.content).toBe('全新');
});

test.each(['edit_note', 'edit_notes'])(
  '%s leaves the labels that the user gave while the card waited',
  async (name) => {
    const { id } = noteDAO.create({ ...NOTE, title: '新计划', tags: '工作,急' });
    // note_title and note_tags are the labels at the time of the proposal. The title equals the
    // old one, so it asks for no change and the user's title stays. From '工作,旧' to '工作,读书' means
    // adding 读书 and removing 旧, which is applied to the user's '工作,急'.
    const edit = { id, title: '计划', tags: '工作,读书', note_title: '计划', note_tags: '工作,旧' };
    const run = (args: ToolArguments) => call(name, name === 'edit_note' ? args : { edits: [args] });
    await run(edit);
    expect(noteDAO.findById(id)).toMatchObject({ title: '新计划', tags: '工作,急,读书' });
    // The proposal started from no tags, so 家 is purely an addition and removes nothing.
    await run({ id, tags: '家', note_tags: '' });
    expect(noteDAO.findById(id)?.tags).toBe('工作,急,读书,家');
  },
);

// In the second row the first edit would fit, yet it isn't written either, because the other one
// fails.
test.each([
  ['markdown', { edits: EDITS, content: '全新' }, 'content（整篇改写）不能和 edits / append 同时使用'],
  ['markdown', { edits: [...EDITS, { find: '没有' }] }, '第 2 处修改的原文在笔记中找不到'],
  ['markdown', { edits: JSON.stringify(EDITS) }, 'edits 必须是数组'],
  ['markdown', { content: { text: '全新' } }, 'content 必须是文本'],
  ['markdown', { id: 0 }, '请提供笔记ID'],
  ['markdown', { id: 999 }, '未找到ID为 999 的笔记'],
  ['whiteboard', { append: '字' }, '画布笔记不能按文字片段修改'],
  ['whiteboard', { content: '{}' }, '画布内容不能通过 edit_note 直接修改'],
] as const)('a %s note stays untouched by %j', async (note_type, args, error) => {
  // The new title is valid by itself. It is sent along to show that a refused call doesn't write
  // it either.
  const note = noteDAO.create({ ...NOTE, note_type });
  expect(await call('edit_note', { id: note.id, title: '新题', ...args })).toMatchObject({
    error: expect.stringContaining(error),
  });
  expect(noteDAO.findById(note.id)).toEqual(note);
});

test('a batch writes what it can and says how much it could not', async () => {
  const { id } = noteDAO.create(NOTE);
  const board = noteDAO.create({ note_type: 'whiteboard' }).id;
  // One item without an id, one whiteboard, one with nothing a batch can change, and one that
  // works. The empty content of the last is ignored.
  const edits = [null, { id: board, title: '题' }, { id, content: '' }, { id, title: '新题', content: '' }];
  expect(await call('edit_notes', { edits })).toMatchObject({
    success: true,
    succeeded: 1,
    failed: 3,
    message: '已修改 1 篇笔记，3 篇修改失败',
    results: [
      { id: null, error: '缺少笔记ID' },
      { error: '画布笔记不支持批量编辑' },
      { error: '没有需要修改的字段' },
      { title: '新题' },
    ],
  });
  expect(noteDAO.findById(id)).toMatchObject({ ...NOTE, title: '新题' });
  expect(await call('edit_notes', { edits: [{ id, tags: 'a' }] })).not.toHaveProperty('message');
  // Success needs at least one changed note.
  expect(await call('edit_notes', { edits: [{ id: 999, tags: 'a' }] })).toMatchObject({ success: false });
});

test('of several notes none is changed when the database refuses one', async () => {
  const [first, second] = [noteDAO.create(NOTE), noteDAO.create(NOTE)];
  // Lets the first update pass and the second fail, so the unchanged first note proves that the
  // transaction was rolled back.
  manager.getDatabase().exec(`CREATE TEMP TRIGGER full BEFORE UPDATE ON notes WHEN old.id = ${second.id}
    BEGIN SELECT raise(ABORT, 'database or disk is full'); END`);
  const edits = [first, second].map(({ id }) => ({ id, tags: '新' }));
  // A database error ends the whole call, unlike a refused item, which becomes a row in the
  // results.
  await expect(call('edit_notes', { edits })).rejects.toThrow('disk is full');
  expect(noteDAO.findById(first.id)?.tags).toBe(NOTE.tags);
});

test('a finished document becomes a note unless it is empty', async () => {
  expect(await call('save_document', { title: '题', content: ' ' })).toEqual({
    success: false,
    error: '文档内容为空',
  });
  const answer = await call('save_document', { title: ' ', content: '正文' });
  const { notes } = noteDAO.findAll();
  expect(notes).toMatchObject([{ title: '未命名文档', content: '正文' }]);
  expect(answer).toMatchObject({
    noteId: notes[0]?.id,
    note_id: notes[0]?.id,
    message: '已保存为笔记《未命名文档》',
  });
});

test.each(['edit_note', 'edit_notes'])(
  '%s lets the links in other notes follow a new title',
  async (name) => {
    const { id } = noteDAO.create(NOTE);
    // Links name a note by its title, so they would lead nowhere after a rename.
    const linking = noteDAO.create({ content: '见 [[计划]]' });
    const edit = { id, title: '新计划' };
    // Passed in because the tools rename links only if they are given this service.
    const noteService = new NoteService(manager);
    await call(name, name === 'edit_note' ? edit : { edits: [edit] }, { noteService });
    expect(noteDAO.findById(linking.id)?.content).toBe('见 [[新计划]]');
  },
);
