import { expect, it, vi } from 'vitest';
import type { TodoColumns } from '../../../common/types/todos/todo';
import { useWebDav } from '../../../tests/support/peers/useWebDav';
import { WEBDAV_SERVERS } from '../../../tests/support/peers/webdavServer';
import type { NoteColumnChanges } from '../../dao/notes/noteColumns';
import { LinkedTasks } from '../todos/LinkedTasks';
import { createDevice, later, type TestDevice } from './testDevices';

const dav = useWebDav(WEBDAV_SERVERS[0]);
const text = (name: string, mark = ' ') => `one\n\n- [${mark}] [${name}](app://todo/t)\n\ntwo\n`;

/** Two computers with a note whose task has a todo. */
async function setUp() {
  const [a, b] = [await createDevice('a', dav.account), await createDevice('b', dav.account)];
  const tasks = new Map([a, b].map((device) => [device, new LinkedTasks(device.manager)]));
  const pass = async () => {
    // Two turns for each, because what b sends reaches a only in a's second turn, and what
    // settling changes leaves a device only with its next sync.
    for (const device of [a, b, a, b]) {
      await device.sync();
      await tasks.get(device)?.settle({ isNewDay: false });
    }
  };
  a.todos.create({ sync_id: 't', content: 'milk', updated_at: later() });
  a.write('n', { title: 'list', content: text('milk') });
  await pass();
  const say = (device: TestDevice) => {
    const todo = device.todos.findBySyncId('t');
    return [device.note('n').content, todo?.content, todo?.is_completed];
  };
  /** Both come to the same, have nothing more to tell each other, and keep no version of what nobody has lost. */
  const agree = async () => {
    await pass();
    expect(say(a)).toEqual(say(b));
    // Counted after the first pass, so the comparison below says that a pass without news adds no
    // version.
    const versions = [a, b].map((device) => device.versions('n').length);
    dav.proxy.reset();
    await pass();
    expect(dav.proxy.writes()).toEqual([]);
    expect([a, b].map((device) => device.versions('n').length)).toEqual(versions);
    return say(a);
  };
  // The changes come after the time, so a test can set its own updated_at.
  const edit = (device: TestDevice, changes: NoteColumnChanges) =>
    device.notes.update(device.note('n').id, { updated_at: later(), ...changes });
  const change = (device: TestDevice, changes: TodoColumns) =>
    device.todos.update(device.todoId('t'), { updated_at: later(), ...changes });
  return { a, b, agree, edit, change };
}

it('brings what one has made of a line to the other', async () => {
  const { a, agree, edit } = await setUp();
  edit(a, { content: text('oat milk', 'x') });
  expect(await agree()).toEqual([text('oat milk', 'x'), 'oat milk', 1]);
});

it('brings the todo of one into the line in which the other writes', async () => {
  const { a, b, agree, edit, change } = await setUp();
  change(a, { content: 'soy milk', is_completed: 1 });
  edit(b, { content: `${text('milk')}\nthree\n` });
  expect(await agree()).toEqual([`${text('soy milk', 'x')}\nthree\n`, 'soy milk', 1]);
});

it('joins the names that a todo and its line got on two computers', async () => {
  const { a, b, agree, edit, change } = await setUp();
  change(a, { content: 'soy milk' });
  edit(b, { content: text('goat milk') });
  expect(await agree()).toEqual([text('soy milk / goat milk'), 'soy milk / goat milk', 0]);
});

it('asks nobody about a note whose todo was renamed on two computers', async () => {
  const { a, b, agree, change } = await setUp();
  // An answer is given, so a question would not stop the joining. Only the check on the mock at
  // the end can show that none was asked.
  const requestConflictResolution = vi.fn(async () => 'local' as const);
  for (const device of [a, b]) device.restart({ syncIPCHandler: { requestConflictResolution } });
  change(a, { content: 'soy milk' });
  change(b, { content: 'goat milk' });
  expect((await agree())[1]).toBe('soy milk / goat milk');
  expect(requestConflictResolution).not.toHaveBeenCalled();
});

// Here both changes are in the line, and b's name comes first. The tick was set by a alone, and b
// left the mark as it was, so it stays.
it('joins the names that a line got on two computers, with the tick of one', async () => {
  const { a, b, agree, edit } = await setUp();
  edit(a, { content: text('soy milk', 'x') });
  edit(b, { content: text('goat milk') });
  expect(await agree()).toEqual([text('goat milk / soy milk', 'x'), 'goat milk / soy milk', 1]);
});

it('ticks a todo on both whose line an earlier edition has ticked', async () => {
  const { a, b, agree } = await setUp();
  a.todos.create({ sync_id: 'u', content: 'tea' });
  const content = '- [x] [tea](app://todo/u)\n';
  a.notes.update(a.note('n').id, { content, updated_at: later() }, { skipChangeLog: true });
  await a.sync();
  await b.sync();
  expect((await agree())[0]).toBe(content);
  expect([a, b].map((device) => device.todos.findBySyncId('u')?.is_completed)).toEqual([1, 1]);
});
