/*
 * Checks which requests the timeline's actions send, in which order, and what the user is told.
 * `start` sets up a fake core with note records, the tests act on items made from them, and the
 * core's log of requests is compared. Toasts and questions are caught by a subscription instead of
 * being shown. `undo` presses the button of the newest toast, so it has to follow the action that
 * it takes back.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { noteRecord, todoRecord } from '../../../../common/testRecords';
import { textDigest } from '../../../../common/textDigest';
import type { NoteRecord } from '../../../../common/types/notes/note';
import { startFakeCore } from '../../../api/fakeCore';
import { toPageNote } from '../../../store/main/notes/noteList';
import { flushEditorSaves, registerEditorFlush } from '../../../store/saving/saveBarrier';
import { subscribeNotify, type ToastEvent } from '../../../ui/notify/notify';
import { buildTimelineItems, noteToTimelineItem } from '../model/buildTimelineItems';
import { splitMediaLines } from '../model/noteMedia';
import { mergeDay, saveNoteText } from './noteChanges';
import { TimelineActions } from './TimelineActions';

/**
 * `as const` keeps `success` as the literal `true`, which tells an answer with data from a
 * refusal.
 */
const ok = <Data,>(data: Data) => ({ success: true, data }) as const;
const REFUSED = { success: false, error: '磁盘已满' } as const;
const PAGINATION = { page: 1, limit: 1, total: 0, totalPages: 0 };

let toasts: ToastEvent[];
let questions: string[];
let isConfirmed: boolean;
// A question is answered at once with `isConfirmed`, as the action would otherwise wait for a
// user. The returned function ends the subscription: Vitest calls it after the test, so no test
// collects the toasts of another.
beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  toasts = [];
  questions = [];
  isConfirmed = true;
  return subscribeNotify((event) => {
    if (event.type === 'toast') toasts.push(event);
    if (event.type !== 'confirm') return;
    questions.push(event.message);
    event.resolve(isConfirmed);
  });
});
afterEach(() => void vi.useRealTimers());

/**
 * Records get the ids 1, 2, 3 by their place in the list, and `read` finds them by that place. A
 * test that sets an `id` itself must keep to this.
 */
function start(fields: readonly Partial<NoteRecord>[], answers: Parameters<typeof startFakeCore>[0] = {}) {
  const records = fields.map((one, at) => noteRecord({ id: at + 1, ...one }));
  // Looks at the list at each request, so a record that a test swaps later is what the core then
  // answers. An id outside the list gives a default note.
  const read = (id: number) => ok(records[id - 1] ?? noteRecord({ id }));
  const core = startFakeCore({
    'note:get-by-id': read,
    'note:update': read,
    'note:restore': read,
    'note:create': ({ title = '' }) => ok(noteRecord({ id: 9, title })),
    'note:delete': () => ({ success: true }),
    'note:get-all': () => ok({ notes: [], pagination: PAGINATION }),
    'todo:create': ({ content }) => ok(todoRecord({ id: 8, content })),
    'todo:delete': () => ok(true),
    'todo:batchDelete': () => ok(undefined),
    'todo:restore': (id) => ok(todoRecord({ id })),
    ...answers,
  });
  // Leaves out the reads and keeps the order of the rest. The first argument is added only if it
  // is a number: deleting note 1 gives 'note:delete 1', while a batch gives just its channel.
  const writes = () =>
    core.requests
      .filter(({ channel }) => !channel.includes(':get'))
      .map(({ channel, args: [first] }) => (typeof first === 'number' ? `${channel} ${first}` : channel));
  // The item is a snapshot of the record at the time of the call. Later changes to `records` do
  // not reach it, which is how tests get an item that is out of date.
  const itemOf = (id: number) => noteToTimelineItem(toPageNote(read(id).data));
  return { core, records, writes, itemOf, actions: new TimelineActions(async () => {}) };
}

/**
 * `onClick` is not awaited, so moving the clock by nothing lets the promises that it started run.
 * Without a toast or a button nothing happens, and the check of the requests then fails.
 */
async function undo(): Promise<void> {
  toasts.at(-1)?.action?.onClick();
  await vi.advanceTimersByTimeAsync(0);
}

it('names the tags that the user has changed, so that those of others stay', async () => {
  const { core, itemOf, actions } = start([{ tags: 'a' }], {
    'todo:update': () => ok(todoRecord({ id: 4 })),
  });
  await actions.saveTags(itemOf(1), 'a,b', 'a');
  // The loop takes the item out of the list without an index that might be undefined. An empty
  // list would be noticed too, as the request would be missing below.
  for (const item of buildTimelineItems([], [todoRecord({ id: 4 })]))
    await actions.saveTags(item, 'a,b', 'a');
  expect(core.asked('note:update')).toMatchObject([[1, { tags: 'a,b', from: { tags: 'a' } }]]);
  expect(core.asked('todo:update')).toEqual([[4, { tags: 'a,b', base: { tags: 'a' } }]]);
});

it('ticks no round of a repeating todo that is yet to come, which would take the last tick back', async () => {
  // Months count from 0, so this is 10 March at 23:00. The first round is due that day and is
  // sent; the second is due on the 11th and leads to the message alone.
  vi.setSystemTime(new Date(2026, 2, 10, 23));
  const { core, actions } = start([], { 'todo:toggleComplete': (id) => ok(todoRecord({ id })) });
  const rounds = ['2026-03-10', '2026-03-11'].map((due_date, at) =>
    todoRecord({ id: at + 1, due_date, repeat_type: 'daily' }),
  );
  for (const item of buildTimelineItems([], rounds))
    if (item.type === 'todo') await actions.toggleComplete(item);
  expect(core.asked('todo:toggleComplete')).toEqual([[1]]);
  expect(toasts).toMatchObject([{ message: '下一周期未到，暂不可完成' }]);
});

it('deletes a todo at once, and can bring it back', async () => {
  const { writes, actions } = start([]);
  for (const item of buildTimelineItems([], [todoRecord({ id: 4 })])) await actions.deleteItem(item);
  await undo();
  expect(writes()).toEqual(['todo:batchDelete', 'todo:restore 4']);
});

describe('turning a note into a todo', () => {
  it('makes the todo first, and the undo brings the note back first', async () => {
    const { core, writes, itemOf, actions } = start([{ title: '买菜', content: '青菜', tags: '时间轴,家' }]);
    await actions.convertToTodo(itemOf(1));
    await undo();
    expect(core.asked('todo:create')).toEqual([
      [{ content: '买菜', description: '青菜', tags: '时间轴,家' }],
    ]);
    // In both directions the new copy is there before the old one goes. A failure in between
    // leaves the record twice rather than not at all.
    expect(writes()).toEqual(['todo:create', 'note:delete 1', 'note:restore 1', 'todo:delete 8']);
  });

  // A first line that repeats the title is left out of the description, and without a title the
  // first line becomes the name. The name is plain text: escapes are resolved and a link is
  // reduced to its words. Where this loses something, the description keeps the whole: the link
  // with its address, or the 201 characters of which the name shows 200 and an ellipsis.
  it.each([
    ['买菜', '', '买菜', ''],
    ['买菜', '买菜\n\n- 牛奶\n- 鸡蛋', '买菜', '- 牛奶\n- 鸡蛋'],
    ['', '买菜\n- 牛奶', '买菜', '- 牛奶'],
    ['', '买 2\\*3\\*4 米', '买 2*3*4 米', ''],
    ['', '看[这篇](https://a.example)', '看这篇', '看[这篇](https://a.example)'],
    ['长'.repeat(201), '', `${'长'.repeat(200)}…`, '长'.repeat(201)],
  ])('keeps all words of %j with %j', async (title, text, content, description) => {
    const { core, itemOf, actions } = start([{ title, content: text }]);
    await actions.convertToTodo(itemOf(1));
    expect(core.asked('todo:create')).toMatchObject([[{ content, description }]]);
  });

  it.each([
    ['todo:create', '转为待办失败：磁盘已满', ['todo:create']],
    ['note:delete', '已建好待办，但原记录没删掉：磁盘已满', ['todo:create', 'note:delete 1']],
  ])('stops when %s is refused', async (channel, message, expected) => {
    const { writes, itemOf, actions } = start([{ content: '买菜' }], { [channel]: () => REFUSED });
    await actions.convertToTodo(itemOf(1));
    expect([toasts.map((toast) => toast.message), writes()]).toEqual([[message], expected]);
  });
});

describe('merging a day', () => {
  // The time is read as local and then stored in UTC, so the headings show 09:05 and 14:30 in
  // whatever time zone the tests run.
  const at = (time: string) => new Date(`2026-05-03T${time}`).toISOString();
  // The later note comes first, to show that merging sorts by time, and the whiteboard is there to
  // be left out.
  const day: readonly Partial<NoteRecord>[] = [
    { content: '下午', tags: 'b,a', updated_at: at('14:30') },
    { title: '晨会', content: '早上\n', tags: 'a', updated_at: at('09:05') },
    { note_type: 'whiteboard' },
  ];

  it('takes along what was not saved yet, and can be undone', async () => {
    const { core, records, writes, itemOf } = start(day);
    const shown = [1, 2, 3].map(itemOf);
    // Acts as an open editor that saves when asked to. The items in `shown` were made before and
    // hold the old text, so the new words can reach the merged note only if `mergeDay` flushes
    // first and then reads the notes again.
    const stop = registerEditorFlush(() =>
      records.splice(0, 1, noteRecord({ ...day[0], id: 1, content: '下午，还有' })),
    );
    await mergeDay(shown);
    stop();
    await undo();
    // The note of 09:05 comes first, with its title in the heading and its last line break gone.
    // The tags 'b,a' and 'a' become a and b, each once.
    expect(core.asked('note:create')).toMatchObject([
      [
        {
          title: '5月3日 记录',
          content: '### 09:05 晨会\n\n早上\n\n### 14:30\n\n下午，还有',
          tags: ['a', 'b'],
        },
      ],
    ]);
    // Notes 2 and 1 go in the order of their times, after the merged note exists. The undo
    // restores both before it deletes note 9, and the whiteboard, 3, is in none of the requests.
    expect(writes().join()).toBe(
      'note:create,note:delete 2,note:delete 1,note:restore 2,note:restore 1,note:delete 9',
    );
  });

  it('keeps the title of a note without a text', async () => {
    // The new note takes id 1 and moves those of `day` to 2, 3 and 4. Its asterisks are escaped in
    // the heading, where Markdown would otherwise set the 3 in italics.
    const { core, itemOf } = start([{ title: '买 2*3*4 米', updated_at: at('05:17') }, ...day]);
    await mergeDay([1, 2].map(itemOf));
    expect(core.asked('note:create')).toMatchObject([
      [{ content: '### 05:17 买 2\\*3\\*4 米\n\n### 14:30\n\n下午' }],
    ]);
  });

  it('leaves all as it is when the user does not want it', async () => {
    const { writes, itemOf } = start(day);
    isConfirmed = false;
    await mergeDay([1, 2].map(itemOf));
    expect([questions, writes()]).toEqual([[expect.stringContaining('2 篇笔记')], []]);
  });

  it.each([
    ['note:create', '合并失败：磁盘已满', 1],
    ['note:delete', '已合并，但有 2 条原记录没能移到回收站', 3],
  ])('says so when %s is refused', async (channel, message, requests) => {
    // A refused creation ends it after one request. Refused deletions do not stop each other: one
    // creation and two attempts make three.
    const { writes, itemOf } = start(day, { [channel]: () => REFUSED });
    await mergeDay([1, 2].map(itemOf));
    expect(toasts.at(-1)).toMatchObject({ message, severity: 'error' });
    expect(writes()).toHaveLength(requests);
  });
});

describe('saving the text of a note', () => {
  // Picture lines are not part of the text that is edited and are put back on saving: with 二
  // changed to 三, the picture stays between the lines. A blank text leaves just the picture.
  // Unchanged text, an added space at the end or an emptied note without a picture sends nothing
  // and still counts as done.
  it.each([
    ['一\n![](images/a.png)\n二', '一\n二', true, []],
    ['一\n![](images/a.png)\n二', '一\n三', true, ['一\n![](images/a.png)\n三']],
    ['一\n![](images/a.png)', ' ', true, ['![](images/a.png)']],
    ['一', '一 ', true, []],
    ['一', '', true, []],
  ])('of %j with %j', async (content, text, isDone, sent) => {
    const { core, itemOf } = start([{ content }]);
    const shown = splitMediaLines(content).text;
    expect(await saveNoteText(itemOf(1), { shown, text })).toBe(isDone);
    // The request names what it builds on twice: as a digest of the stored content and as that
    // content itself.
    const known = { base: [textDigest(content)], from: { content } };
    expect(core.asked('note:update')).toEqual(sent.map((saved) => [1, { content: saved, ...known }]));
  });

  it('names the text that it was shown, when somebody else has written another', async () => {
    const { core, itemOf } = start([{ content: '别人的' }]);
    // The item holds the other person's text while `shown` is what the user saw, and `from` must
    // name the latter.
    await saveNoteText(itemOf(1), { shown: '一', text: '二' });
    expect(core.asked('note:update')).toMatchObject([[1, { content: '二', from: { content: '一' } }]]);
  });

  it('leaves what was written later in the note when it comes late', async () => {
    const { core, itemOf } = start([{ content: '后来的' }]);
    expect(await saveNoteText(itemOf(1), { shown: '一', text: '二', isLate: true })).toBe(true);
    // The late text is sent first and the newer one again after it, so the note ends with 后来的.
    expect(core.asked('note:update').map(([, changes]) => changes)).toMatchObject([
      { content: '二', from: { content: '一' } },
      { content: '后来的', base: [] },
    ]);
  });

  it('tells what the edit of a task went on from, as its todo may have got another name since', async () => {
    // The link stays the same while its name differs: 寄快递 is stored, 寄信 was shown and 寄信去 was
    // typed. `from` has to hold the shown name, so that the edit is seen as adding 去.
    const task = (name: string) => `- [ ] [${name}](app://todo/t)`;
    const { core, itemOf } = start([{ content: task('寄快递') }]);
    await saveNoteText(itemOf(1), { shown: task('寄信'), text: task('寄信去') });
    const changes = { content: task('寄信去'), from: { content: task('寄信') } };
    expect(core.asked('note:update')).toMatchObject([[1, changes]]);
  });

  it('leaves a draft for the next start when the note is gone, and is done with it', async () => {
    const gone = () => ({ success: false, error: '笔记不存在' }) as const;
    const { core, itemOf } = start([{ content: '一\n![](images/a.png)' }], {
      'note:get-by-id': gone,
      'note:stage-draft': () => ({ success: true }),
    });
    // `true` tells the caller that nothing is left to save, although the note was not updated.
    expect(await saveNoteText(itemOf(1), { shown: '一', text: '二' })).toBe(true);
    await flushEditorSaves();
    // The picture line comes from the item, as the note can no longer be read.
    const updates = { content: '二\n![](images/a.png)' };
    expect(core.asked('note:stage-draft')).toMatchObject([[{ noteId: 1, updates }]]);
  });

  it('shows a refusal, which does not keep the window from closing', async () => {
    const { itemOf } = start([{ content: '一' }], { 'note:update': () => REFUSED });
    expect(await saveNoteText(itemOf(1), { shown: '一', text: '二' })).toBe(false);
    expect(toasts.map(({ message }) => message)).toEqual(['保存失败：磁盘已满']);
    // The refused save has been reported and must not come up again as a rejection here.
    await expect(flushEditorSaves()).resolves.toBeUndefined();
  });
});
