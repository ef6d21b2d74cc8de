import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { RequestChannel } from '../../../common/bridge';
import { success } from '../../../common/testAnswers';
import { ChangeLogDAO } from '../../dao/ChangeLogDAO';
import { TagDAO } from '../../dao/TagDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { installShell } from '../../shell';
import { createRecordingShell } from '../../shell/recording/RecordingShell';
import { TagService } from '../tags/TagService';
import { TodoService } from './TodoService';

const manager = useTestDatabase();
const stored = new TodoDAO(manager, new ChangeLogDAO(manager, { getDeviceId: () => 'this-device' }));
const makeService = () => new TodoService(stored, new TagService(new TagDAO(manager)));

let ask: (channel: RequestChannel, ...args: unknown[]) => Promise<unknown>;
let events: (readonly [name: string, payload: unknown])[];

beforeEach(() => {
  // Failures are logged on purpose in some tests. The spy keeps them out of the output and lets a
  // test check what was logged.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const { shell, channels } = createRecordingShell('/nowhere');
  installShell(shell);
  const page = shell.windows.create({ page: 'index', width: 400, height: 300 });
  ask = (channel, ...args) => channels.ask(page, channel, ...args);

  // Comes after installShell, because the service registers its channels itself, and `ask` goes
  // through the channels of this shell.
  const service = makeService();
  events = [];
  for (const name of [
    'todo-created',
    'todo-updated',
    'todo-deleted',
    'todos-batch-updated',
    'todos-batch-deleted',
    'todos-batch-completed',
  ] as const) {
    // Name and payload go into one list, so that the order across different events can be checked
    // and an event too many shows up.
    service.on(name, (payload: unknown) => events.push([name, payload]));
  }
});
afterEach(() => {
  installShell();
  vi.restoreAllMocks();
});

it('announces each change of a todo with the todo', async () => {
  const created = expect.objectContaining({ id: 1, content: 'Call', is_completed: 0 });
  expect(await ask('todo:create', { content: 'Call' })).toEqual(success(created));
  const changed = expect.objectContaining({ content: 'Write' });
  expect(await ask('todo:update', 1, { content: 'Write' })).toEqual(success(changed));
  const completed = expect.objectContaining({ is_completed: 1 });
  expect(await ask('todo:toggleComplete', 1)).toEqual(success(completed));
  const focused = expect.objectContaining({ focus_time_seconds: 60 });
  expect(await ask('todo:addFocusTime', 1, 60)).toEqual(success(focused));
  expect(await ask('todo:delete', 1)).toEqual(success(true));
  expect(events).toEqual([
    ['todo-created', created],
    ['todo-updated', changed],
    ['todo-updated', completed],
    ['todo-updated', focused],
    ['todo-deleted', 1],
  ]);
});

it('takes a deletion back, and counts the tags of the todo again, once', async () => {
  await ask('todo:create', { content: 'Call', tags: 'work' });
  await ask('todo:delete', 1);
  const restored = success(expect.objectContaining({ is_deleted: 0, deleted_at: null }));
  expect([await ask('todo:restore', 1), await ask('todo:restore', 1)]).toEqual([restored, restored]);
  expect(new TagDAO(manager).findAll()).toMatchObject([{ name: 'work', usage_count: 1 }]);
});

it('announces a batch once', async () => {
  // Made through the DAO, so that `events` holds nothing but the three batches.
  for (const content of ['First', 'Second']) stored.create({ content });
  const changes = [
    { id: 1, is_urgent: 1 },
    { id: 2, is_urgent: 1 },
  ];
  expect(await ask('todo:batchUpdate', changes)).toEqual(success());
  expect(await ask('todo:batchComplete', [1, 2])).toEqual(success(2));
  expect(await ask('todo:batchDelete', [1, 2])).toEqual(success());
  expect(events).toEqual([
    ['todos-batch-updated', changes],
    ['todos-batch-completed', [1, 2]],
    ['todos-batch-deleted', [1, 2]],
  ]);
});

// The last column is the label of the channel with “失败:” behind it. Deletion is registered apart
// with a label of its own, and the others use the name of their channel and a space.
it.each<[RequestChannel, unknown[], string, string]>([
  ['todo:create', [{ content: ' ' }], '待办事项内容不能为空', 'todo:create 失败:'],
  ['todo:update', [9, { content: 'New' }], '待办事项不存在', 'todo:update 失败:'],
  ['todo:delete', [9], '待办事项不存在', '删除待办事项失败:'],
  ['todo:batchUpdate', [[{ id: 1, content: null }]], 'NOT NULL', 'todo:batchUpdate 失败:'],
])('%s answers and logs a failure, and announces nothing', async (channel, args, error, logged) => {
  // Gives the batch a row 1 whose content the database refuses to set to null, while id 9 stays
  // unknown.
  stored.create({ content: 'Call' });
  expect(await ask(channel, ...args)).toEqual({ success: false, error: expect.stringContaining(error) });
  expect(console.error).toHaveBeenCalledWith(logged, expect.any(Error));
  expect(events).toEqual([]);
});

it('finds tags for the input of the user', async () => {
  await ask('todo:create', { content: 'Call', tags: 'homework,work,garden' });
  expect(await ask('todo:getTagSuggestions', 'work')).toEqual(success(['homework', 'work']));
  // The search of the tag service answers in an envelope of its own, and the channel puts another
  // around it.
  expect(await ask('todo:searchTags', 'gar')).toEqual(
    success(success([expect.objectContaining({ name: 'garden', usage_count: 1 })])),
  );

  // Without the table both channels fail, but in different places: suggestions are unwrapped
  // first, so their failure is the answer itself, while that of the search stays inside an outer
  // success.
  manager.getDatabase().exec('DROP TABLE tags');
  const failure = { success: false, error: 'no such table: tags' };
  expect(await ask('todo:getTagSuggestions', 'work')).toEqual(failure);
  expect(await ask('todo:searchTags', 'gar')).toEqual(success(failure));
});

it('leaves a process without a desktop alone', () => {
  installShell();
  expect(makeService().createTodo({ content: 'Call' }).content).toBe('Call');
});

it.each(['todo:batchUpdate', 'todo:batchDelete', 'todo:batchComplete'] as const)(
  '%s refuses a text in the place of its list',
  async (channel) => {
    expect(await ask(channel, '12')).toEqual({
      success: false,
      error: expect.stringContaining('必须是数组'),
    });
    expect(events).toEqual([]);
  },
);
