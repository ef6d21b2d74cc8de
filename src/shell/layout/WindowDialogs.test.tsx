import { act, fireEvent, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { todoRecord } from '../../../common/testRecords';
import { renderInPage } from '../../theme/renderInPage';
import { startTodoCore } from '../../todos/testTodoCore';
import { resetWindow } from '../testWindow';
import { WindowDialogs } from './WindowDialogs';
import { editTodo, openTodoCreation } from './windowTodos';

// It needs a browser, and has its turn in the tests of the running program.
vi.mock('../../todos/form/TodoDescriptionEditor', () => ({ TodoDescriptionEditor: () => null }));
vi.mock('../../todos/form/LazyDescriptionEditor', () => ({ withEditor: (dialog: unknown) => dialog }));
beforeEach(() => {
  resetWindow();
  // The callback is never run, so work put off until the browser is idle doesn't start during the
  // test.
  vi.stubGlobal('requestIdleCallback', () => 0);
  vi.stubGlobal('cancelIdleCallback', () => {});
});

it('leaves the caret in a new todo when the todo of a reminder opens above it', async () => {
  const todo = todoRecord({ id: 1, content: 'due' });
  startTodoCore([todo]);
  renderInPage(<WindowDialogs />);
  act(() => openTodoCreation());
  const field = await screen.findByLabelText<HTMLInputElement>('待办内容', {}, { timeout: 10_000 });
  fireEvent.change(field, { target: { value: 'Call mum' } });
  // "Call mum" has eight characters, so the caret stands at its end. Were the words selected,
  // selectionStart would be 0.
  field.setSelectionRange(8, 8);
  act(() => editTodo(todo));
  // The caret is checked only once the second dialog stands, since its opening is what could move
  // it.
  await screen.findByText('编辑待办事项', {}, { timeout: 10_000 });
  expect(field.selectionStart).toBe(8); // Selected, the words would go with the next key.
});
