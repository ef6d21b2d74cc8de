import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import { addDays } from 'date-fns';
import { useState } from 'react';
import { afterEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { localDay } from '../../../common/dueDay';
import { noteRecord, todoRecord } from '../../../common/testRecords';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { flushEditorSaves } from '../../store/saving/saveBarrier';
import { keepWaitingWords, readWaitingWords } from '../../store/waitingWords';
import { renderInPage } from '../../theme/renderInPage';
import { type ConfirmEvent, subscribeNotify } from '../../ui/notify/notify';
import { requestOpenTodo } from '../../utils/todos/todoEvents';
import { type TodoDraft, type TodoFormValues, todoToFormValues } from '../form/todoFormValues';
import { startTodoCore } from '../testTodoCore';
import { CreateTodoDialog } from './CreateTodoDialog';
import { TodoDialogHost } from './TodoDialogHost';
import { TodoEditDialog } from './TodoEditDialog';
import { TodoEditSession } from './TodoEditSession';

// It needs a browser, and has its turn in the tests of the running program.
vi.mock('../form/TodoDescriptionEditor', () => ({ TodoDescriptionEditor: () => null }));
// Hands the dialog back unchanged, so nothing waits for an editor to load.
vi.mock('../form/LazyDescriptionEditor', () => ({ withEditor: (dialog: unknown) => dialog }));
afterEach(async () => {
  await act(async () => cleanup()); // What is still typed in a dialog is saved when it goes.
  keepWaitingWords('todo edits', '');
  vi.unstubAllGlobals();
});

const today = localDay(new Date());
const tomorrow = localDay(addDays(new Date(), 1));
/**
 * Its sync_id 'p' is what the subtasks name as their parent and what the note links to.
 */
const plain = todoRecord({ id: 1, sync_id: 'p', content: 'Pack' });
const daily: TodoRecord = { ...plain, repeat_type: 'daily', due_date: today };
const subtask = (id: number, is_completed: 0 | 1 = 0) =>
  todoRecord({ id, content: `step ${id}`, parent_todo_id: 'p', is_completed });
/**
 * A function, so that it can stand directly as the answer to a channel.
 */
const refusal = () => ({ success: false, error: '磁盘已满' }) as const;

/**
 * Links to `plain` by its sync_id, so the title 'Trip' appears among the linked notes.
 */
const notes = [noteRecord({ id: 7, title: 'Trip', content: '- [ ] [Pack](app://todo/p)' })];
const pagination = { page: 1, limit: 1, total: 1, totalPages: 1 };
/**
 * The given answers are spread last, so a test can replace the one for notes, too.
 */
const startCore: typeof startTodoCore = (todos, answers) =>
  startTodoCore(todos, {
    'note:get-all': () => ({ success: true, data: { notes, pagination } }),
    ...answers,
  });

const content = () => screen.getByLabelText<HTMLInputElement>('待办内容');
const type = (field: HTMLElement, value: string) => fireEvent.change(field, { target: { value } });
const click = (text: string) => fireEvent.click(screen.getByText(text));

async function edit(todo: TodoRecord, subtasks: readonly TodoRecord[] = [], answers = {}) {
  const core = startCore([todo, ...subtasks], answers);
  const host = { onClose: vi.fn(), onUpdated: vi.fn() };
  const { rerender } = renderInPage(<TodoEditDialog open todo={todo} {...host} />);
  await screen.findByText('Trip');
  const hand = (newer: TodoRecord) => {
    core.todos.set(newer.id, newer); // A late answer of the core tells it, too.
    return act(async () => rerender(<TodoEditDialog open todo={newer} {...host} />));
  };
  return { core, hand, ...host };
}

describe('the edit dialog', () => {
  it('saves a tag and a subtask that were typed without Enter', async () => {
    const { core, onClose } = await edit(plain);
    type(screen.getByPlaceholderText('添加子任务...'), 'Socks');
    const tags = screen.getByRole('combobox', { name: '添加标签' });
    type(tags, 'trip');
    fireEvent.blur(tags, { relatedTarget: screen.getByText('保存') });
    click('保存');
    await waitFor(() => expect(onClose).toHaveBeenCalledOnce(), { timeout: 5000 });
    expect(core.asked('todo:create')).toEqual([[{ content: 'Socks', parent_todo_id: 'p' }]]);
    expect(core.asked('todo:update')).toMatchObject([[1, { tags: 'trip' }]]);
  });

  it('leaves alone the due date to which the last subtask has moved a repeating todo', async () => {
    const { core, onUpdated, onClose } = await edit(daily, [subtask(2, 1), subtask(3)]);
    type(content(), 'Pack light');
    fireEvent.click(screen.getByLabelText('step 3'));
    click('保存'); // before the todo has followed
    await waitFor(() => expect(onClose).toHaveBeenCalledOnce(), { timeout: 5000 });
    // The first notice carries the stored content 'Pack', because 'Pack light' is still just
    // typed, and `keepOpen` tells the host to leave the dialog standing.
    expect(onUpdated).toHaveBeenNthCalledWith(
      1,
      { ...core.todos.get(1), content: 'Pack' },
      { keepOpen: true },
    );
    expect(core.asked('todo:update')).toMatchObject([[1, { content: 'Pack light' }]]);
    // A separate check, as `toMatchObject` would let an additional due_date pass.
    expect(core.asked('todo:update')[0]?.[1]).not.toHaveProperty('due_date');
  });

  // The content was changed here and elsewhere. The field keeps 'Pack light', and its base stays
  // 'Pack', the text from which the typing began, not 'Pack all'. Urgency and due date were left
  // alone, so they follow the newer record and are missing from the request.
  it('shows what others write meanwhile, and saves only what the user has changed', async () => {
    const { core, onClose } = await edit(plain);
    type(content(), 'Pack light');
    core.todos.set(1, { ...plain, content: 'Pack all', is_urgent: 1, due_date: tomorrow });
    core.push('todo:changed', undefined);
    await waitFor(() => expect(screen.getByText('紧急').ariaPressed).toBe('true'));
    expect(content().value).toBe('Pack light');
    click('重要');
    click('保存');
    await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
    const base = { content: 'Pack', description: '', tags: '' };
    expect(core.asked('todo:update')).toEqual([[1, { content: 'Pack light', is_important: true, base }]]);
  });

  it('brings cleared tags back after they were saved', async () => {
    const todo = { ...plain, tags: 'sea,trip' };
    // Answers with the tags it was sent, so that after the first save the session's record has
    // none and bringing them back counts as a change.
    const update = (_id: number, { tags }: { tags: string }) => ({ success: true, data: { ...todo, tags } });
    const { core, onClose } = await edit(todo, [], { 'todo:update': update });
    // Does nothing until a toast with an action arrives, whose click handler then takes its place.
    let bringBack = () => {};
    onTestFinished(
      subscribeNotify((event) => {
        if (event.type === 'toast' && event.action) bringBack = event.action.onClick;
      }),
    );
    fireEvent.click(screen.getByLabelText('清空标签'));
    click('保存');
    await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
    // The dialog's session has finished by now, so no click on save will follow. The change itself
    // makes the closed session store once more.
    act(() => bringBack());
    await waitFor(() =>
      expect(core.asked('todo:update')).toMatchObject([
        [1, { tags: '' }],
        [1, { tags: 'sea,trip' }],
      ]),
    );
  });

  // Without changes there is no update request, yet the save still succeeds and closes the dialog.
  it('saves nothing when nothing was changed', async () => {
    const { core, onClose } = await edit(plain);
    click('保存');
    await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
    expect(core.asked('todo:update')).toEqual([]);
  });

  it('takes a newer record into the fields that were left alone, and starts over for another todo', async () => {
    const { hand } = await edit(plain);
    type(content(), 'typed');
    await hand({ ...plain, content: 'renamed', is_urgent: 1 });
    expect(content().value).toBe('typed');
    expect(screen.getByText('紧急').ariaPressed).toBe('true');
    await hand(todoRecord({ id: 9, content: 'other' }));
    expect(content().value).toBe('other');
    expect(screen.getByPlaceholderText<HTMLInputElement>('添加子任务...').disabled).toBe(true);
  });

  it.each<[string, TodoRecord, readonly number[][]]>([
    ['reopens a completed todo once', { ...plain, is_completed: 1 }, [[1]]],
    [
      'leaves a repeating todo done for today',
      { ...daily, due_date: tomorrow, completions: `["${today}"]` },
      [],
    ],
  ])('%s when subtasks are added', async (_name, todo, toggled) => {
    const { core, onClose } = await edit(todo);
    const field = screen.getByPlaceholderText('添加子任务...');
    for (const text of ['socks', 'shoes']) {
      type(field, text);
      fireEvent.keyDown(field, { key: 'Enter' });
      // A second Enter straight after the first must not add the same subtask twice; the count of
      // 0/2 below would show it.
      fireEvent.keyDown(field, { key: 'Enter' });
    }
    await screen.findByText('0/2');
    expect(core.asked('todo:toggleComplete')).toEqual(toggled);
    expect(onClose).not.toHaveBeenCalled();
  });

  it.each<[TodoRecord, string]>([
    [plain, '请先完成全部子任务'],
    [{ ...daily, due_date: tomorrow }, '下一周期尚未到达'],
  ])('refuses to complete todo %# and says why', async (todo, reason) => {
    await edit(todo, [subtask(2)]);
    click('操作');
    expect(screen.getByText(reason).closest('li')?.ariaDisabled).toBe('true');
  });

  // All three kinds of request are refused. The tick shows at once as 1/1 and falls back to 0/1
  // when the refusal arrives, which gives the first notice; the refused subtask gives the second.
  it('takes a refused tick back, and keeps what was typed when adding or saving is refused', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const notices = vi.fn();
    onTestFinished(subscribeNotify(notices));
    const refused = { 'todo:toggleComplete': refusal, 'todo:create': refusal, 'todo:update': refusal };
    const { onClose } = await edit(plain, [subtask(2)], refused);
    fireEvent.click(screen.getByLabelText('step 2'));
    screen.getByText('1/1');
    await screen.findByText('0/1');

    type(screen.getByPlaceholderText('添加子任务...'), 'socks');
    fireEvent.click(screen.getByLabelText('添加子任务'));
    await waitFor(() => expect(notices).toHaveBeenCalledTimes(2));
    screen.getByTitle('socks'); // and not in the field, where the next one would join it

    type(content(), 'typed');
    click('保存');
    await waitFor(() =>
      expect(notices).toHaveBeenCalledWith(expect.objectContaining({ message: '磁盘已满' })),
    );
    // A failed save leaves the values as they were and the dialog open, so the user can try again.
    expect(content().value).toBe('typed');
    expect(onClose).not.toHaveBeenCalled();
  });

  // '7' is refused while '8' is already being typed, so it must wait outside the field. The next
  // Enter sends the waiting one first and then the new one, which makes the requests '7', '7',
  // '8'.
  it('keeps a refused subtask in sight when the next one is typed, and adds both later', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    let isFull = true;
    const { core } = await edit(plain, [], {
      'todo:create': ({ content }: TodoRecord) =>
        isFull ? refusal() : { success: true, data: subtask(Number(content)) },
    });
    const field = screen.getByPlaceholderText<HTMLInputElement>('添加子任务...');
    const press = () => act(async () => fireEvent.keyDown(field, { key: 'Enter' }));
    type(field, '7');
    fireEvent.keyDown(field, { key: 'Enter' });
    type(field, '8');
    await waitFor(() => expect(core.asked('todo:create')).toHaveLength(1));
    screen.getByTitle('7');
    expect(field.value).toBe('8');
    isFull = false;
    await press();
    await screen.findByTitle('step 8');
    screen.getByTitle('step 7');
    expect(core.asked('todo:create')).toMatchObject(['7', '7', '8'].map((content) => [{ content }]));
  });

  // A session without a dialog plays the one that crashed: each change of its state is kept as
  // unsaved, but nothing is sent to the core. The dialog opened next resumes those edits and still
  // takes the newer urgency from its record.
  it('shows again what a crash has left unsaved, until it is saved or dropped', async () => {
    const unsaved = () => readWaitingWords('todo edits');
    const core = startCore([plain]);
    const session = new TodoEditSession(plain, () => ({ onClose: vi.fn(), handOver: () => {} }));
    const typed = { ...todoToFormValues(plain), content: 'Pack light', is_important: true };
    session.changeValues(typed, { fields: ['content', 'is_important'] });
    session.subtasks.type('Socks');

    core.todos.set(1, { ...plain, is_urgent: 1 });
    const { onClose } = await edit({ ...plain, is_urgent: 1 });
    expect([content().value, screen.getByText('紧急').ariaPressed]).toEqual(['Pack light', 'true']);
    screen.getByDisplayValue('Socks');
    click('保存');
    await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
    expect(unsaved()).toBe('');

    // `onClose` is a mock, so the dialog still stands after the save and can be typed in again.
    // This typing is kept as unsaved at once, and cancelling forgets it.
    type(content(), 'dropped');
    expect(unsaved()).toContain('dropped');
    click('取消');
    expect(unsaved()).toBe('');
  });

  // `handOver` plays an editor that reports its keys only when asked. The session asks before it
  // takes in the newer record, so 'mine' counts as typed on the empty description. Taking the
  // record in first would name 'theirs' as the base, as if the user had seen it.
  it('names the description from which the keys went on that its editor had not told of', async () => {
    const core = startCore([plain]);
    const description = 'mine';
    const handOver = () =>
      session.changeValues({ ...todoToFormValues(plain), description }, { fields: ['description'] });
    const session = new TodoEditSession(plain, () => ({ onClose: vi.fn(), handOver }));
    session.show({ ...plain, description: 'theirs' });
    await session.save(null);
    expect(core.asked('todo:update')).toMatchObject([[1, { description, base: { description: '' } }]]);
  });

  // A blank content fails validation, so the save that precedes navigating answers false: nothing
  // is sent, and the dialog stays with its error.
  it('names notes that are gone, and leaves for a note only with a form that could be saved', async () => {
    const { core, onClose } = await edit({ ...plain, description: '[Old](app://note/gone)' });
    screen.getByText('笔记已删除或尚未同步');
    type(content(), ' ');
    click('Trip');
    await screen.findByText('待办内容不能为空');
    expect(core.asked('todo:update')).toEqual([]);
    expect(onClose).not.toHaveBeenCalled();
  });

  // The click and Escape together raise one question, because the session ignores a further
  // dismissal while it is asking. After the answer false, a later Escape can ask again.
  it('asks after a click beside it, or Escape, before it drops a change', async () => {
    const { core, onClose } = await edit({ ...plain, content: 'Pack\nnow' });
    const questions: ConfirmEvent[] = [];
    onTestFinished(subscribeNotify((event) => event.type === 'confirm' && questions.push(event)));
    const answer = (isDropped: boolean) => act(async () => questions.pop()?.resolve(isDropped));
    const pressEscape = () => act(async () => fireEvent.keyDown(content(), { key: 'Escape' }));
    const clickBeside = async () => {
      const beside = document.querySelector('.MuiDialog-container') ?? document.body;
      await act(async () => {
        // The dialog counts a click as beside it when the press began there as well, hence the
        // mouse down first.
        fireEvent.mouseDown(beside);
        fireEvent.click(beside);
      });
    };
    type(content(), 'typed');
    await clickBeside();
    await pressEscape();
    expect(questions).toHaveLength(1);
    await answer(false);
    type(content(), 'Pack now');
    type(screen.getByRole('combobox', { name: '添加标签' }), 'trip');
    await pressEscape();
    expect(onClose).not.toHaveBeenCalled();
    await answer(true);
    expect(onClose).toHaveBeenCalledOnce();
    // Unmounting would normally store what was typed; after the user has agreed to drop it,
    // nothing may be sent.
    await act(async () => cleanup());
    expect(core.asked('todo:update')).toEqual([]);
  });

  it('closes at once after Escape while nothing is changed', async () => {
    const { onClose } = await edit(plain);
    await act(async () => fireEvent.keyDown(content(), { key: 'Escape' }));
    expect(onClose).toHaveBeenCalledOnce();
  });

  // The blank content is invalid, so on leaving the session puts the stored content back and still
  // saves the importance and the subtask. One wrong field must not cost the user the others.
  it.each([
    ['with its view', cleanup, true],
    ['with the window', () => flushEditorSaves({ reason: 'close' }), true],
    ['by 取消', () => click('取消'), false],
  ])('keeps what was typed unless the user drops it: it goes %s', async (_case, leave, isKept) => {
    const { core } = await edit(plain);
    type(content(), ' ');
    type(screen.getByPlaceholderText('添加子任务...'), 'Socks');
    click('重要');
    await act(async () => leave());
    // Unmounts in the cancelled case, too, since that is when a dialog would save what was left in
    // it.
    await act(async () => cleanup());
    const [created] = core.asked('todo:create');
    const [updated] = core.asked('todo:update');
    expect([created, updated]).toEqual(
      isKept
        ? [[{ content: 'Socks', parent_todo_id: 'p' }], [1, expect.objectContaining({ is_important: true })]]
        : [undefined, undefined],
    );
  });

  it('deletes after a question', async () => {
    const { core, onUpdated, onClose } = await edit(plain);
    click('操作');
    click('删除');
    screen.getByText('“Pack”将被删除。');
    fireEvent.click(screen.getByText('删除', { selector: 'button' }));
    await waitFor(() => expect(onClose).toHaveBeenCalled());
    expect(core.todos.size).toBe(0);
    expect(onUpdated.mock.calls).toEqual([[]]);
  });
});

it('creates a valid todo, once, with both of two changes in one tick', async () => {
  const created: TodoFormValues[] = [];
  const onSubmit = async (_id: string, read: () => Promise<TodoFormValues | undefined>) => {
    const todo = await read();
    if (todo) created.push(todo);
  };
  // The dialog gets its values from its owner, so the test needs a component that keeps each
  // change and hands it back.
  function Owner() {
    const [draft, setDraft] = useState<TodoDraft>({
      id: 'new',
      values: { ...todoToFormValues(), due_date: today, due_time: '09:00' },
    });
    const onChange = (id: string, values: TodoFormValues) => setDraft({ id, values });
    const host = { onChange, onSubmit, onDrop: vi.fn(), onLeave: vi.fn(), onContinue: vi.fn() };
    return <CreateTodoDialog draft={draft} {...host} />;
  }
  renderInPage(<Owner />);
  click('创建');
  await screen.findByText('待办内容不能为空');
  type(content(), 'Call');
  expect(screen.queryByText('待办内容不能为空')).toBeNull();

  // Both clicks fall into one `act`, before the dialog is drawn again. The second change must
  // build on the first, or the importance would be lost. Clearing the date takes the time with it.
  act(() => {
    click('重要');
    fireEvent.click(screen.getByLabelText('清除日期'));
  });
  await act(async () => {
    click('创建');
    click('创建');
  });
  expect(created).toMatchObject([{ content: 'Call', is_important: true, due_date: '', due_time: '' }]);
});

// `detail` is the click count that a browser reports, 1 and then 2 for a double click. The first
// drops 'Call mum' and brings 'Milk' into sight under the same button; the second must not drop
// that as well.
it('drops only the todo in sight with a double click', () => {
  const draft = (id: string): TodoDraft => ({ id, values: { ...todoToFormValues(), content: id } });
  function Owner() {
    const [left, setLeft] = useState(['Call mum', 'Milk']);
    const onDrop = (dropped: string) => setLeft(left.filter((id) => id !== dropped));
    const host = { onDrop, onChange: vi.fn(), onSubmit: vi.fn(), onLeave: vi.fn(), onContinue: vi.fn() };
    return (
      <CreateTodoDialog draft={draft('new')} leftDraft={left[0] ? draft(left[0]) : undefined} {...host} />
    );
  }
  renderInPage(<Owner />);
  for (const detail of [1, 2]) fireEvent.click(screen.getByLabelText('不要了'), { detail });
  screen.getByText('没写完的待办：Milk');
});

// Both requests come in one tick, and the second overwrites the first. Once 'Pack' is cancelled no
// dialog is left, so the earlier request was not queued behind it.
it('shows the todo that the page asked for last', async () => {
  startCore([plain]);
  renderInPage(<TodoDialogHost />);
  await act(async () => {
    requestOpenTodo(todoRecord({ id: 5, content: 'first' }));
    requestOpenTodo(plain);
  });
  await screen.findByDisplayValue('Pack');
  click('取消');
  expect(screen.queryByRole('dialog')).toBeNull();
});
