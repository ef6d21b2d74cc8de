import { expect, it, vi } from 'vitest';
import { noteRecord, todoRecord } from '../../../common/testRecords';
import { startFakeCore } from '../../api/fakeCore';
import { toPageNote } from '../../store/main/notes/noteList';
import { flushEditorSaves } from '../../store/saving/saveBarrier';
import { NoteEditing } from '../note/NoteEditing';
import { promoteNoteTasks } from './promoteNoteTasks';

/**
 * Two tasks count here: the done one and the one in the code block stay as they are. Marks, a
 * formula, a note link, a web link and an image test how a name is read.
 */
const TEXT =
  '- [ ] 1. **milk** 2\\*3 [[Lin]] $a_1$ [x](https://a.b/_c_)\n- [x] done\n```\n- [ ] code\n```\n  * [ ] ![a](images/b.png) milk';
/**
 * The signs in the name are escaped to keep the link whole, and the image moves to a line of its
 * own below the task.
 */
const LINKED =
  '- [ ] [1. milk 2\\*3 \\[\\[Lin\\]\\] \\$a_1\\$ x (https://a.b/\\_c\\_)](app://todo/t1)\n- [x] done\n```\n- [ ] code\n```\n  * [ ] [milk](app://todo/t2)\n    ![a](<images/b.png>)';

function open(meanwhile: (editing: NoteEditing) => void, answer = { success: true }) {
  const record = noteRecord({ id: 1, content: TEXT });
  const alert = vi.spyOn(window, 'alert').mockImplementation(() => {});
  let made = 0;
  const core = startFakeCore({
    'note:get-by-id': () => ({ success: true, data: record }),
    'todo:create': () => {
      if (++made === 1) meanwhile(editing);
      return { success: true, data: todoRecord({ id: made, sync_id: `t${made}` }) };
    },
  });
  const updateNote = vi.fn(async () => answer);
  const editing = new NoteEditing(
    { findNote: () => undefined, updateNote, togglePinNote: updateNote },
    () => {},
  );
  const note = toPageNote(record);
  editing.show(note);
  return { core, editing, updateNote, alert, promote: () => promoteNoteTasks(editing, note, null) };
}

it('links the tasks once, and keeps what is typed meanwhile', async () => {
  const { core, editing, promote, alert } = open((shown) => shown.edit({ content: `typed\n\n${TEXT}` }));
  await Promise.all([promote(), promote()]);
  expect(editing.store.getState().content).toBe(`typed\n\n${LINKED}`);
  // By now both tasks are linked, which leads to the second message.
  await promote();
  expect(core.asked('todo:create')).toMatchObject([
    [{ content: '1. milk 2*3 [[Lin]] $a_1$ x (https://a.b/_c_)' }],
    [{ content: 'milk' }],
  ]);
  expect(alert.mock.calls).toEqual([
    ['已把 2 条任务加入待办，勾选和改名会两边同步'],
    ['这篇笔记里没有可以加入待办的任务'],
  ]);
  editing.show(undefined);
});

it('links them in their own note when another one is shown by then', async () => {
  const other = toPageNote(noteRecord({ id: 2, content: '- [ ] milk' }));
  // The links now go through a stored copy of note 1, and the equal task in note 2 must stay
  // unlinked.
  const { editing, promote, updateNote } = open((shown) => shown.show(other));
  await promote();
  expect(updateNote.mock.calls).toMatchObject([[1, { content: LINKED }]]);
  expect(editing.store.getState().content).toBe('- [ ] milk');
});

it('tells when the links can not be saved, and lets the window close', async () => {
  const { promote, alert } = open((shown) => shown.show(undefined), { success: false });
  await promote();
  expect(alert).toHaveBeenLastCalledWith('加入待办失败：保存未完成');
  // Has to settle although the save failed, or the test fails.
  await flushEditorSaves();
});
