/*
 * Runs NoteService against a test database and checks three things after a call: the answer, the
 * stored rows, and the events that were sent. Each test gets a new service on the one shared
 * manager, with its events collected in order and its random numbers drawn from a variable. Notes
 * that only set the scene are written through the DAO, past the service, so that they leave no
 * events to be filtered out. Failures are brought about by SQL triggers or by spies on the DAO and
 * the manager, which are taken off again after each test.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { todoReferenceMarkdown } from '../../../common/markdown/todoReferences';
import { describeInTimeZones } from '../../../common/testTimeZones';
import { textDigest } from '../../../common/textDigest';
import type { ImportedNote } from '../../../common/types/files/noteTransfer';
import type { NewNote, NoteChanges, NoteRecord } from '../../../common/types/notes/note';
import type { ResultEnvelope } from '../../../common/types/result';
import { SettingDAO } from '../../dao/SettingDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { FormerTexts } from './FormerTexts';
import { NoteService } from './NoteService';

/**
 * Created once for the whole module and shared by the service, the extra DAOs and the raw SQL. The
 * tests count notes and tags from zero, so nothing that one of them stores may reach the next.
 */
const manager = useTestDatabase();
/**
 * The same answer for a note that never was, one in the trash and one deleted for good: callers
 * can't tell these apart by it.
 */
const NOT_FOUND = { success: false, error: '笔记不存在' };

let service: NoteService;
let random: () => number;
let events: (readonly [name: string, payload: unknown])[];

// A new service for each test means that listeners and what programs were last known to have read
// don't carry over.
beforeEach(() => {
  // Keeps expected failures out of the output, while the spy still records them for logged().
  vi.spyOn(console, 'error').mockImplementation(() => {});
  random = () => 0;
  // The arrow function looks up the variable at each draw. Passing random itself would tie the
  // service to the function above, and a test that assigns another one later would have no effect.
  service = new NoteService(manager, () => random());
  events = [];
  // Events are collected by name, so one that isn't in this list would pass unnoticed, even in the
  // tests that expect no events at all.
  for (const name of [
    'note-created',
    'note-updated',
    'links-renamed',
    'note-auto-saved',
    'note-deleted',
    'note-restored',
    'note-permanent-deleted',
    'note-pin-toggled',
    'notes-batch-updated',
    'notes-batch-deleted',
    'notes-batch-restored',
    'notes-batch-permanent-deleted',
    'notes-imported',
  ] as const) {
    service.on(name, (payload: unknown) => events.push([name, payload]));
  }
});

// Needed above all for the spies on manager, which outlives a single test: a mocked repair would
// otherwise still be in place in the next one.
afterEach(() => {
  vi.restoreAllMocks();
});

/**
 * Takes the first argument of each call, the fixed message, and leaves out the error details that
 * follow it. An empty list means that nothing was logged as an error.
 */
function logged(): unknown[] {
  return vi.mocked(console.error).mock.calls.map(([text]) => text);
}

/**
 * Unwraps an answer and fails the test with the whole answer as text, so that its error can be
 * seen. Null counts as data, only undefined doesn't.
 */
function dataOf<Data>(answer: ResultEnvelope<Data>): Data {
  if (!answer.success || answer.data === undefined) throw new Error(`No data: ${JSON.stringify(answer)}`);
  return answer.data;
}

/** A note that no event tells of. */
function addNote(note: Parameters<typeof service.noteDAO.create>[0] = {}): NoteRecord {
  return service.noteDAO.create(note);
}

/**
 * Reads the tags table itself instead of asking the service. With the names sorted, joining them
 * by commas can be compared directly with the tags of a lone note.
 */
function countedTags(): unknown[] {
  return manager.getDatabase().prepare('SELECT name FROM tags ORDER BY name').pluck().all();
}

/**
 * Positive values lie in the future. The string ends in Z, so it names the same moment in any time
 * zone.
 */
function fromNow(milliseconds: number): string {
  return new Date(Date.now() + milliseconds).toISOString();
}

describe('a new note', () => {
  // Titles are trimmed, texts are not. Tags lose blanks and empty entries, but not duplicates:
  // ['x', ' y ', '', 'x'] becomes 'x,y,x'. When both type and note_type are given, note_type wins.
  // A change time before the creation is raised to it: 2019 with a creation in 2020 is stored as
  // the 2020 time, while 2021 stays.
  it.each<[NewNote, Partial<NoteRecord>]>([
    [{}, { title: '', content: '', tags: '', category: 'default', note_type: 'markdown', meta: null }],
    [
      { title: '  ', category: '' },
      { title: '', category: 'default' },
    ],
    [
      { title: ' Plan ', content: ' text ' },
      { title: 'Plan', content: ' text ' },
    ],
    [{ tags: ' a ,, b ' }, { tags: 'a,b' }],
    [{ tags: ['x', ' y ', '', 'x'] }, { tags: 'x,y,x' }],
    [{ type: 'whiteboard' }, { note_type: 'whiteboard' }],
    [{ type: 'whiteboard', note_type: 'markdown' }, { note_type: 'markdown' }],
    [{ meta: { source: { type: 'clip' } } }, { meta: '{"source":{"type":"clip"}}' }],
    [
      { created_at: '2020-01-02T03:04:05Z', updated_at: '2019-01-01T00:00:00Z' },
      { created_at: '2020-01-02 03:04:05', updated_at: '2020-01-02 03:04:05' },
    ],
    [
      { created_at: '2020-01-02T03:04:05Z', updated_at: '2021-01-01T00:00:00Z' },
      { created_at: '2020-01-02 03:04:05', updated_at: '2021-01-01 00:00:00' },
    ],
  ])('%j is stored as %j', async (note, stored) => {
    const created = dataOf(await service.createNote(note));
    expect(created).toMatchObject(stored);
    // The answer must be the row as a later read gives it, not the input with a few defaults,
    // since the event passes the same record on to listeners.
    expect(service.noteDAO.findById(created.id)).toEqual(created);
    expect(events).toEqual([['note-created', created]]);
  });

  // Two minutes ahead, unreadable text and the number 0 are all replaced by the present. The valid
  // change time from 2020 then lies before the creation, so it is raised as well and both end up
  // equal.
  it('takes the present time when the given one cannot be true', async () => {
    for (const created_at of [fromNow(120_000), 'some day', 0]) {
      const note = dataOf(await service.createNote({ created_at, updated_at: '2020-01-02T03:04:05Z' }));
      expect(note.updated_at).toBe(note.created_at);
      // Stored times are UTC without saying so. Without the added Z, Date.parse would read them as
      // local time and the difference would be off by the zone's offset.
      expect(Math.abs(Date.parse(`${note.created_at}Z`) - Date.now())).toBeLessThan(60_000);
    }
  });

  // Handing in a whole existing record must not overwrite that note or carry over its state. The
  // total of 2 shows that a second row was made in spite of the id and sync_id given.
  it('is always one of its own', async () => {
    const { id, sync_id } = addNote();
    const copy = { title: 'Copy', id, sync_id, is_pinned: 1, is_deleted: 1 };
    expect(dataOf(await service.createNote(copy))).toMatchObject({ is_pinned: 0, is_deleted: 0 });
    expect(dataOf(await service.getNotes()).pagination.total).toBe(2);
  });
});

describe('a change', () => {
  // Fields that aren't named stay as they were, and values of a wrong type become empty. A list of
  // tags is trimmed and joined with a comma and a space, while a string is kept as typed. Times
  // are converted to UTC: 03:04:05 at +08:00 is 19:04:05 on the day before.
  it.each<[Record<string, unknown>, Partial<NoteRecord>]>([
    [{ title: ' New ' }, { title: 'New', content: 'text', tags: 'a' }],
    [
      { title: null, tags: 5 },
      { title: '', tags: '' },
    ],
    [{ tags: ['b', ' c'] }, { tags: 'b, c' }],
    [{ tags: 'b, c' }, { tags: 'b, c' }],
    [{ created_at: '2020-01-02T03:04:05+08:00' }, { created_at: '2020-01-01 19:04:05' }],
  ])('%j leaves %j', async (changes, stored) => {
    const { id } = addNote({ title: 'Old', content: 'text', tags: 'a' });
    const note = dataOf(await service.updateNote(id, changes));
    expect(note).toMatchObject(stored);
    expect(service.noteDAO.findById(id)).toEqual(note);
    expect(events).toEqual([['note-updated', note]]);
  });

  // A refused time refuses the whole change: the title sent along with it stays empty, no event
  // goes out, and nothing is logged, because wrong input isn't a fault of the program.
  it('may move a note to any time but a later one', async () => {
    const { id, created_at } = addNote();
    const late = { success: false, error: '创建时间不能晚于现在' };
    const unreadable = { success: false, error: '创建时间格式不正确' };
    expect(await service.updateNote(id, { title: 'x', created_at: fromNow(120_000) })).toEqual(late);
    expect(await service.updateNote(id, { title: 'x', created_at: 'some day' })).toEqual(unreadable);
    expect(await service.batchUpdateNotes([id], { created_at: fromNow(120_000) })).toEqual(late);
    expect(service.noteDAO.findById(id)).toMatchObject({ title: '', created_at });
    expect(events).toEqual([]);
    expect(logged()).toEqual([]);

    // Half a minute ahead still passes while two minutes don't, which leaves room for clocks that
    // differ a little.
    expect(await service.updateNote(id, { created_at: fromNow(30_000) })).toMatchObject({ success: true });
  });

  it('is announced unless it is silent, and twice when it saves automatically', async () => {
    const { id } = addNote();
    // The third argument makes the change silent: it is stored, but listeners don't hear of it.
    await service.updateNote(id, { content: 'silent' }, true);
    expect(events).toEqual([]);
    const note = dataOf(await service.autoSaveNote(id, { content: 'typed' }));
    expect(events).toEqual([
      ['note-updated', note],
      ['note-auto-saved', note],
    ]);
  });
});

/**
 * What the database holds when an editor's change arrives in the table further down. The third
 * line is the one that an editor starting from 'one\ntwo' has never seen.
 */
const STORED = 'one\ntwo\nthree';

// The base lists digests of the texts that a writer knows. If the stored text is among them, it is
// replaced without a trace. If it isn't, or no base is given, the stored text is kept as a
// version, unless the new text is the same and nothing gets lost.
it.each([
  ['the text that it replaces', ['stored'], 'typed', []],
  ['another one', ['older'], 'typed', ['stored']],
  ['another one and brings the same text', ['older'], 'stored', []],
  ['nothing', undefined, 'typed', ['stored']],
])('a writer that names %s', async (_, known, content, kept) => {
  const { id } = addNote({ content: 'stored' });
  const answer = await service.updateNote(id, { content, base: known?.map(textDigest) });
  expect(answer).toMatchObject({ success: true, data: { content } });
  const versions = service.noteDAO.listVersions(id).versions;
  expect(versions.map((version) => service.noteDAO.getVersion(id, version.id).content)).toEqual(kept);
  // The message is there exactly when a version was kept. The test asks for the key itself, so a
  // message that is present but undefined would count as one.
  expect(Object.hasOwn(answer, 'message')).toBe(kept.length > 0);
});

/**
 * The smallest whiteboard content that these tests need: a JSON scene whose elements have nothing
 * but an id.
 */
const board = (...ids: string[]) => JSON.stringify({ elements: ids.map((id) => ({ id })) });

// The from field names what the editor started with, so its own changes can be told from those of
// others. From 'one\ntwo' to 'ONE', the user has changed one line and removed another; 'three' is
// unknown to the editor and stays, giving 'ONE\nthree'. If from is the whole stored text, the
// removal of 'three' was meant, and the old text goes to the history. Titles and contents of
// different types can't be joined: the new value wins and a version keeps the old one.
it.each<[string, NoteChanges, Partial<NoteRecord>, number]>([
  ['a text', { content: 'ONE\ntwo', from: { content: 'one\ntwo' } }, { content: 'ONE\ntwo\nthree' }, 0],
  [
    'a text that its user has turned down',
    { content: 'ONE', from: { content: STORED } },
    { content: 'ONE' },
    1,
  ],
  ['a text from before', { content: 'ONE', from: { content: 'one\ntwo' } }, { content: 'ONE\nthree' }, 0],
  ['tags', { tags: 'a,mine', from: { tags: 'a' } }, { tags: 'a,theirs,mine' }, 0],
  ['a title', { title: 'mine', from: { title: 'older' } }, { title: 'mine' }, 1],
  [
    'another type',
    { content: board('a'), note_type: 'whiteboard', from: { content: 'one' } },
    { content: board('a') },
    1,
  ],
])(
  'an editor that went on from %s keeps what others have written since',
  async (_, changes, after, versions) => {
    const { id } = addNote({ title: 'theirs', tags: 'a,theirs', content: STORED });
    // An empty base declares no stored text as known. Where no version is expected, this is
    // therefore due to the joining and not to a matching digest.
    const answer = await service.updateNote(id, { ...changes, base: [] });
    expect(answer).toMatchObject({ success: true, data: after });
    expect(service.noteDAO.listVersions(id).versions).toHaveLength(versions);
  },
);

it('joins a program’s text with what others have written since it last knew the note, or since the text that it names', async () => {
  const { id } = addNote({ content: 'one' });
  const program = { name: 'assistant' };
  // Leaves from out entirely when none is given. The service then has to compare with what it
  // remembers of this program's last contact with the note.
  const write = async (content: string, from?: string) =>
    dataOf(await service.updateNote(id, { content, program, ...(from && { from: { content: from } }) }))
      .content;
  // This write also sets what the program is known to have seen. The user's 'mine' comes later, so
  // the next write, which lacks it, isn't taken as removing it.
  await write('one\n\ntwo');
  await service.updateNote(id, { content: 'one\n\ntwo\n\nmine' });
  expect(await write('ONE\n\ntwo')).toBe('ONE\n\ntwo\n\nmine');

  await service.updateNote(id, { content: 'one\n\nmine' });
  // The text named here equals the stored one, so nobody else has written since and 'new' replaces
  // everything. Against the remembered text, 'mine' would have counted as somebody else's
  // addition.
  expect(await write('new', 'one\n\nmine')).toBe('new');
});

// What counts is the content after the change. A scene with text behind it is refused, the
// unchanged scene may come along with a new title, and another scene is drawn. Plain text gets
// through only together with a change of the type to markdown.
it('lets a program draw on a whiteboard, and write on none', async () => {
  const { id, content } = addNote({ note_type: 'whiteboard', content: board('a') });
  const write = (changes: NoteChanges) =>
    service.updateNote(id, { ...changes, program: { name: 'widget', renamesTodos: false } });
  expect(await write({ content: `${content}\nmilk` })).toEqual({
    success: false,
    error: expect.stringContaining('画布笔记'),
  });
  expect(dataOf(await write({ title: 'Plan', content }))).toMatchObject({ title: 'Plan', content });
  expect(dataOf(await write({ content: board('a', 'b') })).content).toBe(board('a', 'b'));
  expect(dataOf(await write({ content: 'milk', note_type: 'markdown' })).content).toBe('milk');
});

it('renames the todo of a task that a program renames, unless it may not, and keeps a newer name of the user', async () => {
  const todos = new TodoDAO(manager);
  const [milk, tea] = ['milk', 'green tea'].map((content) => todos.create({ content }));
  const lines = (...names: string[]) =>
    names.map((name, at) => `- [ ] [${name}](app://todo/${[milk, tea][at]?.sync_id})`).join('\n');
  const { id } = addNote({ content: lines('milk', 'tea') });
  const names = () => todos.findAll().map(({ content }) => content);
  service.readNotes.remember('widget', [dataOf(await service.getNoteById(id))]);
  const write = (renamesTodos: boolean, ...given: string[]) =>
    service.updateNote(id, { content: lines(...given), program: { name: 'widget', renamesTodos } });
  await write(false, 'soy milk', 'green tea');
  expect(names().sort()).toEqual(['green tea', 'milk']);
  expect(dataOf(await service.getNoteById(id)).content).toBe(lines('milk', 'green tea'));

  events = [];
  service.readNotes.remember('widget', [{ id, content: lines('milk', 'tea') }]);
  await write(true, 'oat milk', 'black tea');
  expect(names().sort()).toEqual(['green tea / black tea', 'oat milk']);
  expect(events.map(([name]) => name)).toEqual(['note-updated']);
});

describe('damage met by a change', () => {
  // Has both the message and the code of SQLite's error for a damaged file, as the database driver
  // would throw it.
  const damage = Object.assign(new Error('database disk image is malformed'), { code: 'SQLITE_CORRUPT' });
  const guidance = manager.getCorruptionGuidanceMessage();

  // Queues one failure for each error given. Once they are used up, the spy calls the real update
  // again, so a single error makes the first attempt fail and lets a second one store the change.
  function failUpdates(...errors: readonly Error[]) {
    const update = vi.spyOn(service.noteDAO, 'update');
    for (const error of errors) {
      update.mockImplementationOnce(() => {
        throw error;
      });
    }
  }

  // Replaces the repair by a fixed outcome. The type is taken from the method itself, so a changed
  // result shape shows up here when types are checked.
  function repairWith(outcome: Awaited<ReturnType<typeof manager.tryRepairOnCorruption>>) {
    return vi.spyOn(manager, 'tryRepairOnCorruption').mockResolvedValue(outcome);
  }

  // Details that the result type asks for. They report a failure even where the outcome is a
  // success, which shows that the service decides by the outer success field.
  const report = { repairResult: { success: false, error: '' }, postCheck: { ok: false } } as const;

  // The repair isn't replaced here, so the manager's own one runs on the test database. The single
  // event shows that the failed first attempt wasn't announced.
  it('is repaired, and the change made after all', async () => {
    const { id } = addNote();
    failUpdates(damage);
    expect(await service.updateNote(id, { title: 'kept' })).toMatchObject({ data: { title: 'kept' } });
    expect(service.noteDAO.findById(id)?.title).toBe('kept');
    expect(events).toHaveLength(1);
  });

  // The first error meets the change, the second its repetition after the repair. The service must
  // then give up with the guidance instead of repairing again, or lasting damage would keep it in
  // a loop.
  it('is not met a third time', async () => {
    const { id } = addNote();
    const repair = repairWith({ success: true, ...report });
    failUpdates(damage, damage);
    expect(await service.updateNote(id, { title: 'lost' })).toEqual({ success: false, error: guidance });
    expect(repair).toHaveBeenCalledOnce();
    expect(logged()).toEqual(['更新笔记失败:', '数据库修复后重试更新仍失败:']);
  });

  it.each([
    ['beyond repair', 'beyond repair'],
    [undefined, guidance],
  ])('tells what the repair says: %s', async (error, message) => {
    const { id } = addNote();
    repairWith({ success: false, error, ...report });
    failUpdates(damage);
    expect(await service.updateNote(id, { title: 'lost' })).toEqual({ success: false, error: message });
  });

  // Neither error has the code for damage. The one about the search index is turned into advice of
  // its own, and any other message is passed on as it is. Repairing would be wrong in both cases.
  it('is told from an outdated search index and from other errors', async () => {
    const { id } = addNote();
    const repair = vi.spyOn(manager, 'repairDatabase');
    failUpdates(new Error('table notes_fts has no column named title'), new Error('disk full'));
    expect(await service.updateNote(id, {})).toEqual({
      success: false,
      error: '全文搜索索引结构异常，请重启应用触发启动修复或运行数据库修复',
    });
    expect(await service.updateNote(id, {})).toEqual({ success: false, error: 'disk full' });
    expect(repair).not.toHaveBeenCalled();
  });
});

describe('the trash', () => {
  // While the note is in the trash, reading, changing and pinning answer as if it didn't exist,
  // and the list of events shows that these attempts aren't announced. Deleting for good doesn't
  // need the trash first: here the note has just been restored.
  it('takes a note, gives it back and ends it', async () => {
    const { id } = addNote();
    expect(await service.deleteNote(id)).toEqual({ success: true, message: '笔记已删除' });
    for (const answer of [
      await service.getNoteById(id),
      await service.updateNote(id, { title: 'x' }),
      await service.togglePinNote(id),
    ]) {
      expect(answer).toEqual(NOT_FOUND);
    }
    const restored = dataOf(await service.restoreNote(id));
    expect(restored).toMatchObject({ is_deleted: 0, deleted_at: null });
    const pinned = dataOf(await service.togglePinNote(id));
    expect(pinned.is_pinned).toBe(1);
    expect(await service.permanentDeleteNote(id)).toEqual({ success: true, message: '笔记已永久删除' });
    expect(events).toEqual([
      ['note-deleted', { id }],
      ['note-restored', restored],
      ['note-pin-toggled', pinned],
      ['note-permanent-deleted', { id }],
    ]);
    for (const operation of ['deleteNote', 'restoreNote', 'permanentDeleteNote'] as const) {
      expect(await service[operation](id)).toEqual(NOT_FOUND);
    }
  });

  it('is emptied at once', async () => {
    // An empty trash is a success without a list of ids, and without an event, so listeners don't
    // refresh for nothing.
    expect(await service.emptyTrash()).toEqual({ success: true, data: { count: 0 } });
    expect(events).toEqual([]);
    const ids = [addNote().id, addNote().id];
    const kept = addNote();
    service.noteDAO.batchDelete(ids);
    expect(await service.emptyTrash()).toEqual({ success: true, data: { count: 2, ids } });
    expect(events).toEqual([['notes-batch-permanent-deleted', { ids }]]);
    expect(service.noteDAO.findById(kept.id)).not.toBeNull();
  });
});

describe('a batch', () => {
  it('counts every id and announces one event', async () => {
    // The id 999 belongs to no note. The messages count the ids handed in, so they say 3 although
    // only two rows change, and the events carry all three ids as well.
    const ids = [addNote().id, addNote().id, 999];
    const updates: NoteChanges = { category: 'work', tags: ['a', 'b'] };
    expect(await service.batchUpdateNotes(ids, updates)).toEqual({
      success: true,
      message: '已更新 3 条笔记',
    });
    expect(service.noteDAO.findById(ids[1] ?? 0)).toMatchObject({ category: 'work', tags: 'a,b' });
    expect(await service.batchDeleteNotes(ids)).toEqual({ success: true, message: '已删除 3 条笔记' });
    expect(service.noteDAO.findDeletedIds()).toHaveLength(2);
    expect(await service.batchRestoreNotes(ids)).toEqual({ success: true, message: '已恢复 3 条笔记' });
    expect(service.noteDAO.findDeletedIds()).toEqual([]);
    expect(await service.batchPermanentDeleteNotes(ids)).toEqual({
      success: true,
      message: '已永久删除 3 条笔记',
    });
    // The event holds the updates as the caller gave them, with tags as a list, while the rows
    // hold 'a,b'. Listeners can't take the payload for the stored form.
    expect(events).toEqual([
      ['notes-batch-updated', { ids, updates }],
      ['notes-batch-deleted', { ids }],
      ['notes-batch-restored', { ids }],
      ['notes-batch-permanent-deleted', { ids }],
    ]);
  });

  it('that fails changes nothing and announces nothing', async () => {
    const ids = [addNote().id, addNote({ title: 'fixed' }).id];
    // Refuses the second note and lets the first one pass. That no note is in the trash afterwards
    // shows that the batch takes effect as a whole or not at all.
    manager.getDatabase().exec(`
      CREATE TRIGGER refuse BEFORE UPDATE OF is_deleted ON notes WHEN old.title = 'fixed'
      BEGIN SELECT raise(ABORT, 'refused'); END;
    `);
    expect(await service.batchDeleteNotes(ids)).toEqual({ success: false, error: 'refused' });
    expect(service.noteDAO.findDeletedIds()).toEqual([]);
    expect(events).toEqual([]);
    expect(logged()).toEqual(['批量删除笔记失败:']);
  });
});

describe('tagging several notes', () => {
  // Without replaceMode, tags are added and duplicates dropped: 'a,b' with b and c gives 'a,b,c'.
  // With it, the list takes the place of the old tags, and an empty list clears them.
  it.each([
    [{ tags: ['b', ' c ', ''] }, 'a,b,c'],
    [{ tags: ['b', 'c'], replaceMode: true }, 'b,c'],
    [{ tags: [], replaceMode: true }, ''],
  ])('with %j leaves "%s"', async (tagging, tags) => {
    const { id } = addNote({ tags: 'a,b' });
    const answer = await service.batchSetTags({ noteIds: [id, 999], ...tagging });
    // A note that doesn't exist is reported but doesn't fail the call: one of two was updated, and
    // the answer is still a success.
    expect(answer).toEqual({
      success: true,
      data: { updatedCount: 1, totalCount: 2, errors: ['笔记 999 不存在'] },
    });
    expect(service.noteDAO.findById(id)?.tags).toBe(tags);
    // The table of tags has to follow the notes. When 'a' is replaced on the only note that had
    // it, its row must go, too.
    expect(countedTags().join(',')).toBe(tags);
    expect(events).toEqual([]);
  });

  // Adding 'b' leaves the notes with 'a,b', 'b' and 'b'. Replacing by b and c then takes something
  // away only from the first, which loses 'a', so it alone gets a version. The change times stay,
  // so tagging doesn't move notes in a list sorted by them.
  it('keeps the tags that are replaced in the history, and each note at its time', async () => {
    const updated_at = '2020-01-02 03:04:05';
    const noteIds = ['a,b', 'b', ''].map((tags) => addNote({ tags, updated_at }).id);
    await service.batchSetTags({ noteIds, tags: ['b'] });
    await service.batchSetTags({ noteIds, tags: ['b', 'c'], replaceMode: true });
    const kept = noteIds.map((id) =>
      service.noteDAO
        .listVersions(id)
        .versions.map((version) => service.noteDAO.getVersion(id, version.id).tags),
    );
    expect(kept).toEqual([['a,b'], [], []]);
    for (const id of noteIds) expect(service.noteDAO.findById(id)).toMatchObject({ tags: 'b,c', updated_at });
  });

  it('goes on after a note that fails and reports ten failures', async () => {
    // Eleven failures are one more than the report lists, and the good note comes last, so it is
    // reached only if the loop goes on after each refusal. All twelve still count in the total.
    const refused = Array.from({ length: 11 }, () => addNote({ title: 'fixed' }).id);
    const { id } = addNote();
    manager.getDatabase().exec(`
      CREATE TRIGGER refuse BEFORE UPDATE ON notes WHEN old.title = 'fixed'
      BEGIN SELECT raise(ABORT, 'refused'); END;
    `);
    const report = dataOf(await service.batchSetTags({ noteIds: [...refused, id], tags: ['a'] }));
    expect(report).toMatchObject({ updatedCount: 1, totalCount: 12, errors: { length: 10 } });
    expect(report.errors[0]).toBe(`更新笔记 ${refused[0]} 失败: refused`);
  });
});

describe('looking for notes', () => {
  it('reads nothing for a blank query', async () => {
    const { id } = addNote({ title: 'Plan' });
    expect(await service.searchNotes(' plan ')).toMatchObject({ data: [{ id, relevance: 3 }] });
    // With the database closed, any read would fail, as the ordinary search below does. The blank
    // query still succeeds, so it must be answered before the database is touched.
    manager.close();
    expect(await service.searchNotes('  ')).toEqual({ success: true, data: [] });
    expect(await service.searchNotes('plan')).toEqual({ success: false, error: '数据库未初始化' });
  });

  // The number drawn picks a place in the list, newest first: 0.1 of 60 notes is place 6 counted
  // from 0, which is note 54, and 0.999 gives place 59, note 1. The page size, even zero, negative
  // or too large, must not change the choice.
  it.each([
    [undefined, 0.999, 1],
    [0, 0.1, 54],
    [7, 0.5, 30],
    [-3, 0, 60],
    [1000, 0.999, 1],
  ])('finds a random one by pages of %s', async (pageSize, drawn, title) => {
    // Note 60 is the last changed.
    for (let day = 1; day <= 60; day++) {
      // Days 1 to 60 become seconds 00 to 59, so no two notes share a change time and the order is
      // certain.
      addNote({ title: String(day), updated_at: `2020-01-01 00:00:${String(day - 1).padStart(2, '0')}` });
    }
    const list = vi.spyOn(service.noteDAO, 'findAll');
    random = () => drawn;
    expect(await service.getRandomNote({ pageSize })).toMatchObject({ data: { title: String(title) } });
    // One page to learn the total and at most one more to fetch the note, however far down the
    // list it is.
    expect(list.mock.calls.length).toBeLessThanOrEqual(2);
  });

  it('finds no random note among none', async () => {
    expect(await service.getRandomNote()).toEqual({ success: true, data: null });
  });

  it('counts them, and tells what was edited on which day', async () => {
    const [work, other] = [addNote({ category: 'work' }), addNote({ category: 'work' })];
    addNote();
    await service.updateNote(work.id, { title: 'x' });
    await service.updateNote(work.id, { title: 'y' });
    await service.deleteNote(other.id);
    // The total and the categories leave out the trashed note, which is why 'work' counts 1 and
    // not 2. The note without a category falls under the default one and makes the second
    // category.
    expect(dataOf(await service.getNoteStats())).toEqual({
      total: 2,
      pinned: 0,
      deleted: 1,
      categories: 2,
      categoryStats: expect.arrayContaining([{ category: 'work', count: 1 }]),
    });

    // All today, unless midnight has just passed.
    const counts = dataOf(await service.getActivityHeatmap());
    expect(Object.values(counts).reduce((sum, count) => sum + count)).toBe(5);
    // The first and the last day that have counts span the range, so the test also holds when
    // midnight passes while it runs.
    const days = Object.keys(counts).sort();
    const edited = dataOf(await service.getActivityRange(days[0] ?? '', days.at(-1) ?? ''));
    // Only the note changed through the service is named, by its sync_id. Having been created or
    // deleted doesn't make a note an edited one. The set removes repetitions, as the note was
    // changed twice.
    expect(new Set(Object.values(edited).flat())).toEqual(new Set([work.sync_id]));
  });
});

describe('versions', () => {
  it('can be listed, read and restored, and failures reject', async () => {
    // With the history switched on, the edit below leaves the replaced text behind as a version,
    // although it names neither a base nor a starting text.
    new SettingDAO(manager).set('noteHistoryEnabled', true, 'boolean');
    const { id } = addNote({ content: 'first' });
    await service.updateNote(id, { content: 'second' }, true);
    const { versions, revision } = dataOf(await service.listVersions(id));
    const versionId = versions[0]?.id ?? 0;
    expect(dataOf(await service.getVersion(id, versionId)).content).toBe('first');

    // The revision from the listing goes back with the request. It proves that the caller has seen
    // the note's present state; with any other one, restoring is refused so that a newer text
    // isn't overwritten unseen.
    const restored = dataOf(await service.restoreVersion(id, versionId, revision));
    expect(restored.content).toBe('first');
    expect(events).toEqual([['note-updated', restored]]);
    // Unlike most methods tested above, these reject instead of answering with success false, so
    // callers have to catch.
    await expect(service.restoreVersion(id, versionId, 'outdated')).rejects.toThrow(
      '笔记已更新，请重新打开历史版本后再恢复',
    );
    await expect(service.getVersion(id, 999)).rejects.toThrow('历史版本不存在');
    await expect(service.listVersions(999)).rejects.toThrow('笔记不存在');
  });
});

describeInTimeZones('an export', () => {
  it('comes back with its times and whiteboards', async () => {
    const times = { created_at: '2020-01-02 03:04:05', updated_at: '2021-07-02 03:04:05' };
    addNote({ title: 'Board', content: '{"elements":[]}', note_type: 'whiteboard', tags: 'a,b', ...times });
    const exported = await service.exportNotes();
    if (!exported.success) throw new Error(exported.error);
    // Empties both tables, so the import has to bring back the tags along with the note. The trip
    // through JSON below stands for writing and reading the file.
    manager.getDatabase().exec('DELETE FROM notes; DELETE FROM tags');

    const file = JSON.parse(JSON.stringify(exported.data));
    expect(await service.importNotes(file)).toMatchObject({ data: { successCount: 1, errorCount: 0 } });
    const [note] = dataOf(await service.getNotes()).notes;
    expect(note).toMatchObject({ title: 'Board', note_type: 'whiteboard', tags: 'a,b', ...times });
    expect(countedTags()).toEqual(['a', 'b']);

    // A record handed back whole doesn't move either.
    expect(await service.updateNote(note?.id ?? 0, { ...note })).toMatchObject({ data: times });
  });

  it('of another program holds local times', async () => {
    // These notes come without the other fields that an export of the service has, so times
    // without a zone are read as local. Both spellings of the field are understood.
    const notes: ImportedNote[] = [
      { created_at: '2020-01-02 03:04:05' },
      { createdAt: '2020-01-02T03:04:05' },
    ];
    await service.importNotes({ notes });
    // Builds the expected value from local parts, where month 0 is January. At UTC+8 it is
    // '2020-01-01 19:04:05'.
    const utc = new Date(2020, 0, 2, 3, 4, 5).toISOString().slice(0, 19).replace('T', ' ');
    for (const note of dataOf(await service.getNotes()).notes) expect(note.created_at).toBe(utc);
  });
});

describe('exports and imports', () => {
  it('hold all notes', async () => {
    // A single statement makes 10,001 notes, which is much faster than creating each through the
    // DAO. Only the first is in 'work', so trashing the second leaves that category's count at 1.
    manager.getDatabase().exec(`
      WITH RECURSIVE numbers (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < 10001)
      INSERT INTO notes (sync_id, title, content, category) SELECT n, n, '', iif(n = 1, 'work', 'default') FROM numbers;
    `);
    service.noteDAO.softDelete(2);
    const exported = await service.exportNotes();
    expect(exported).toMatchObject({
      data: { version: '1.0.0', totalNotes: 10_000, notes: { length: 10_000 } },
    });
    // Takes the day from the export itself and not from the clock, so the file name can be checked
    // even around midnight.
    const day = exported.success && exported.data.timestamp.slice(0, 10);
    expect(exported).toHaveProperty('filename', `Zezar-export-${day}.json`);
    expect(await service.exportNotes({ includeDeleted: true })).toMatchObject({
      data: { totalNotes: 10_001 },
    });
    expect(await service.exportNotes({ category: 'work' })).toMatchObject({ data: { totalNotes: 1 } });
  });

  it('go on after records that fail and report ten failures', async () => {
    // Twelve records of three kinds that can't become notes: null, a bare string, and objects
    // whose content isn't text. The good one stands last, to show that the import gets that far.
    const unreadable = [null, 'text', ...Array.from({ length: 10 }, () => ({ content: { no: 'text' } }))];
    const file = JSON.parse(
      JSON.stringify({ notes: [...unreadable, { title: 'good', note_type: 'unknown' }] }),
    );
    const report = dataOf(await service.importNotes(file));
    expect(report).toMatchObject({ successCount: 1, errorCount: 12, errors: { length: 10 } });
    expect(report.errors[0]).toBe('导入笔记失败: 创建失败');
    const { notes } = dataOf(await service.getNotes());
    expect(notes).toMatchObject([{ title: 'good', note_type: 'markdown' }]);
    // Imported notes are announced one by one, followed by a summary that has only the counts. The
    // error texts are in the answer alone.
    expect(events).toEqual([
      ['note-created', notes[0]],
      ['notes-imported', { successCount: 1, errorCount: 12 }],
    ]);
  });
});

describe('the links to a title', () => {
  const contentOf = ({ id }: NoteRecord) => service.noteDAO.findById(id)?.content;
  // Marks a change as coming from a program. The links are then renamed along with the title,
  // while a change without it leaves them for a later call of renameLinks.
  const program = { name: 'mcp test', renamesTodos: false };

  it('follow it in the notes of everybody, and the windows hear of it before they get the new texts', async () => {
    const note = addNote({ title: '[重要] 周会' });
    const updated_at = '2020-01-02 03:04:05';
    // Full-width brackets in a link stand for the plain ones in the title, which would otherwise
    // clash with the link's own. The label after the bar and the heading after # must survive the
    // renaming.
    const linking = addNote({ content: '见 [[［重要］ 周会|这里]] 和 [[[重要] 周会#议程]]', updated_at });
    // Neither may change: one links to a different title that is merely part of the old one, the
    // other is inside inline code.
    const others = ['[[周会]]', '`[[[重要] 周会]]`'].map((content) => addNote({ content }));
    await service.updateNote(note.id, { title: 'C# 周会', program });
    expect(contentOf(linking)).toBe('见 [[C# 周会|这里]] 和 [[C# 周会#议程]]');
    expect(others.map(contentOf)).toEqual(['[[周会]]', '`[[[重要] 周会]]`']);
    expect(events.map(([name]) => name)).toEqual([
      'note-updated',
      'links-renamed',
      'note-updated',
      'links-renamed',
    ]);
    // It isn't on top of the list, as if somebody had just written in it.
    expect(dataOf(await service.getNoteById(linking.id))).toMatchObject({ title: '', updated_at });
    // Following a title isn't an edit by anybody, so it doesn't add to the history either.
    expect(service.noteDAO.listVersions(linking.id).versions).toEqual([]);
  });

  it('follow it in todos, and in their lines', async () => {
    const note = addNote({ title: 'Old' });
    const todos = new TodoDAO(service.dbManager);
    const { id, sync_id } = todos.create({ content: 'see [[Old]]', description: '- [[Old#a|b]]' });
    const linking = addNote({ content: `- [ ] ${todoReferenceMarkdown('see [[Old]]', sync_id)}` });
    // A program can have taken away the description.
    const bare = todos.create({ content: '[[Old]]' });
    service.dbManager.getDatabase().exec(`UPDATE todos SET description = NULL WHERE id = ${bare.id}`);
    await service.updateNote(note.id, { title: 'New', program });
    expect(todos.findById(bare.id)?.content).toBe('[[New]]');
    expect(todos.findById(id)).toMatchObject({ content: 'see [[New]]', description: '- [[New#a|b]]' });
    expect(contentOf(linking)).toBe(`- [ ] ${todoReferenceMarkdown('see [[New]]', sync_id)}`);
  });

  it('from elsewhere follow it only where they were written here', async () => {
    const todos = new TodoDAO(service.dbManager);
    const [own, edited, arrived] = ['a', '见 [[Old]]', ''].map((content) => addNote({ content }));
    const [todo, changed] = ['[[Old]]', 'b'].map((content) => todos.create({ content }));
    const former = new FormerTexts(todos.findLinking());
    // Records what each of the two notes said before it was overwritten. The note 'own' is left
    // out on purpose: without an entry, all of its text counts as written here.
    for (const { sync_id, content } of [edited, arrived].flatMap((note) => note ?? []))
      former.noteReplaced(sync_id, content);
    addNote({ title: 'New' });
    const write = (note: NoteRecord | undefined, content: string) =>
      service.noteDAO.update(note?.id ?? 0, { content });
    write(own, '[[Old]]');
    // The first line also stood in the former text, so its link is renamed. The second is new and
    // keeps 'Old', which may mean a note that is still to come.
    write(edited, '见 [[Old]]\n以后写 [[Old]]\n见 [[New]]');
    write(arrived, '以后写 [[Old]]');
    todos.update(changed?.id ?? 0, { content: '写 [[Old]]' });

    await service.renameLinks('Old', 'New', former);
    expect([own, edited, arrived].map((note) => note && contentOf(note))).toEqual([
      '[[New]]',
      '见 [[New]]\n以后写 [[Old]]\n见 [[New]]',
      '以后写 [[Old]]',
    ]);
    expect([todo, changed].map((one) => todos.findById(one?.id ?? 0)?.content)).toEqual([
      '[[New]]',
      '写 [[Old]]',
    ]);
    // Editors that show one of these leave its links alone, too.
    const rename = { oldTitle: 'Old', newTitle: 'New', keptIn: [edited?.id, arrived?.id] };
    // The note 'own' isn't listed in keptIn, because no link to the old title is left in it.
    expect(events).toContainEqual(['links-renamed', expect.objectContaining(rename)]);
  });

  it('follow it in the trash, too', async () => {
    const { id } = addNote({ title: 'Old' });
    const trashed = addNote({ content: '[[Old]]' });
    service.noteDAO.softDelete(trashed.id);
    const { updated_at, deleted_at } = service.noteDAO.findByIdIncludeDeleted(trashed.id) ?? {};
    await service.updateNote(id, { title: 'New', program });
    // Only the text may differ. A new change or deletion time would make the note look as if
    // somebody had just handled it.
    const kept = { content: '[[New]]', is_deleted: 1, updated_at, deleted_at };
    expect(service.noteDAO.findByIdIncludeDeleted(trashed.id)).toMatchObject(kept);
  });

  // In the first case another note still has the old title, so the link keeps a valid target. In
  // the second, 'new' and 'New' count as the same title, so a renamed link could lead to the wrong
  // note.
  it.each([
    ['lead to another note with the old title', 'Old'],
    ['would lead to another note with the new one', 'new'],
  ])('stay where they %s', async (_reason, title) => {
    const note = addNote({ title: 'Old' });
    addNote({ title });
    const linking = addNote({ content: '[[Old]]' });
    await service.updateNote(note.id, { title: 'New', program });
    expect(contentOf(linking)).toBe('[[Old]]');
  });

  it('wait for the editor while its user types, and come back with an older version', async () => {
    const note = addNote({ title: 'Old' });
    const linking = addNote({ content: '[[Old]]' });
    service.noteDAO.keepVersion(note);
    // No program is named, so this counts as typing in the editor, where a title passes through
    // many unfinished forms. The links change only when renameLinks is called with the final one.
    await service.updateNote(note.id, { title: 'New' });
    expect(contentOf(linking)).toBe('[[Old]]');
    expect(await service.renameLinks('Old', 'New')).toEqual({ success: true, affected: 1 });

    const { versions, revision } = service.noteDAO.listVersions(note.id);
    // Restoring sets the title back to 'Old' in one step, so the links follow at once without a
    // separate call.
    await service.restoreVersion(note.id, versions[0]?.id ?? 0, revision);
    expect(contentOf(linking)).toBe('[[Old]]');
  });
});

it.each<[string, () => Promise<unknown>, string]>([
  ['exportNotes', () => service.exportNotes(JSON.parse('{"format":"csv"}')), '不支持的导出格式'],
  ['importNotes', () => service.importNotes(JSON.parse('{}')), '无效的导入数据格式'],
  ['batchSetTags', () => service.batchSetTags({ noteIds: [], tags: [] }), '无效的笔记ID列表'],
  ['batchSetTags', () => service.batchSetTags(JSON.parse('{"noteIds":[1],"tags":"a"}')), '无效的标签列表'],
])('%s refuses wrong input without a log entry: %s', async (_name, call, error) => {
  // JSON.parse returns an untyped value, which lets the table hand in input that the parameter
  // types forbid. The calls are wrapped in functions because the service doesn't exist yet when
  // the table is built.
  expect(await call()).toEqual({ success: false, error });
  expect(logged()).toEqual([]);
});
