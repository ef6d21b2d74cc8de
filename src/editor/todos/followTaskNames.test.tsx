import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { noteRecord, todoRecord } from '../../../common/testRecords';
import { startFakeCore } from '../../api/fakeCore';
import { toPageNote } from '../../store/main/notes/noteList';
import { NoteEditing } from '../note/NoteEditing';
import { followTaskNames } from './followTaskNames';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const linked = (name: string) => `- [ ] [${name}](app://todo/a)`;

function open(todoName = 'milk') {
  const todo = { ...todoRecord({ id: 1, sync_id: 'a' }), content: todoName };
  const record = noteRecord({ id: 1, content: linked('milk') });
  startFakeCore({
    'todo:getAll': () => ({ success: true, data: [{ ...todo }] }),
    'todo:update': (_id, { content = '' }) => {
      // Makes one rename fail, to show that a later one still starts from the last name that
      // worked.
      if (content === 'refused') throw new Error('locked');
      todo.content = content;
      return { success: true, data: todo };
    },
  });
  const updateNote = vi.fn(async () => ({ success: true }));
  const notes = { findNote: () => undefined, updateNote, togglePinNote: updateNote };
  const editing = new NoteEditing(notes, () => {});
  editing.show(toPageNote(record));
  const stop = followTaskNames(editing);
  const write = async (content: string) => {
    editing.edit({ content });
    // As long as the pause in followTaskNames, so the rename has run when the content is read.
    await vi.advanceTimersByTimeAsync(800);
    return todo.content;
  };
  return { todo, record, editing, stop, write };
}

it('gives the todo each name that its task gets, also one that is typed just before the source closes', async () => {
  const { todo, editing, stop, write } = open();
  vi.spyOn(window, 'alert').mockImplementation(() => {});
  expect(await write(linked('milk, 2 l'))).toBe('milk, 2 l');
  // A half-typed link has no readable name, yet the name known before must survive it.
  expect(await write('- [ ] [milk, 2 l](app://to')).toBe('milk, 2 l');
  expect(await write(linked('refused'))).toBe('milk, 2 l');
  editing.edit({ content: linked('oat milk') });
  // Stopping has to send the waiting rename at once, without the 800 ms.
  stop();
  await vi.advanceTimersByTimeAsync(0);
  expect(todo.content).toBe('oat milk');
});

it('leaves alone a todo that others have renamed, and takes no name from a text that others wrote', async () => {
  expect(await open('tea').write(linked('milk, 2 l'))).toBe('tea');

  const { todo, record, editing, write } = open();
  editing.show(toPageNote({ ...record, content: linked('an old name') }));
  await vi.advanceTimersByTimeAsync(800);
  expect(todo.content).toBe('milk');
  expect(await write(linked('another'))).toBe('milk');
});
