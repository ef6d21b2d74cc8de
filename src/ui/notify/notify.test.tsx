/*
 * Tests the notices and questions from the calling functions down to the drawn page. Most tests
 * render the provider, call a function inside act and read the toasts or dialogs from the DOM;
 * some call the functions with no provider mounted, where the boxes of the window step in. Tests
 * with fake timers rely on the hook below to bring the real ones back.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { renderInPage } from '../../theme/renderInPage';
import { ErrorProvider } from './ErrorProvider';
import {
  confirmAction,
  notifyError,
  notifyInfo,
  notifySuccess,
  notifyWithAction,
  promptInput,
  reportResult,
} from './notify';
import { useError } from './useError';

const toasts = () => screen.queryAllByRole('alert').map((toast) => toast.textContent);

// Stand in for the window's own boxes, so that the tests can see when they are used; confirm says
// yes unless a test replaces it.
beforeEach(() => {
  window.alert = vi.fn();
  window.confirm = vi.fn(() => true);
});
afterEach(() => vi.useRealTimers());

it('shows the newest notice in place of the last, for its full time', () => {
  vi.useFakeTimers();
  const wait = (milliseconds: number) => act(() => void vi.advanceTimersByTime(milliseconds));
  renderInPage(<ErrorProvider />);
  act(() => notifyError('first'));
  wait(5000);
  // Arrives at 5000 ms, when the first notice still has some time left. If that old timer went on
  // running, it would take this one away too early. The number is shown as text.
  act(() => notifyInfo(42));
  expect(toasts()).toEqual(['42']);
  wait(5000);
  expect(toasts()).toEqual(['42']);
  // Ends the 6000 ms of the second notice. The fade is a separate step, since its timer starts
  // only after the closed state has been rendered.
  wait(1000);
  wait(500); // it fades out
  expect(toasts()).toEqual([]);
});

it('lets a notice stay for a time of its own', () => {
  vi.useFakeTimers();
  renderInPage(<ErrorProvider />);
  act(() => notifySuccess('saved', { place: 'corner', ms: 2000 }));
  // Just short of the 2000 ms asked for; the next 100 ms complete them.
  act(() => void vi.advanceTimersByTime(1900));
  expect(toasts()).toEqual(['saved']);
  act(() => void vi.advanceTimersByTime(100));
  act(() => void vi.advanceTimersByTime(500)); // it fades out
  expect(toasts()).toEqual([]);
});

// Even 0 counts as no message here, although 42 is shown as one in the test above.
it.each([undefined, null, '', 0, false])('does nothing for the message %s', (message) => {
  // Called once without a page and once with it, so that neither the window's box nor a toast
  // appears.
  notifyError(message);
  expect(window.alert).not.toHaveBeenCalled();
  renderInPage(<ErrorProvider />);
  act(() => notifyError(message));
  expect(toasts()).toEqual([]);
});

it('uses the boxes of the window while no page draws', async () => {
  notifySuccess('saved');
  expect(window.alert).toHaveBeenCalledWith('saved');
  notifyWithAction('moved', { label: 'Undo', onClick: () => {} });
  // Still the one call from before: a notice with an action isn't put into a box.
  expect(window.alert).toHaveBeenCalledOnce();
  expect(await confirmAction({ title: 'Delete?' })).toBe(true);
  expect(window.confirm).toHaveBeenCalledWith('Delete?');
  // Without a page there is no field to type in, so the answer is the same as for cancelling.
  expect(await promptInput()).toBeNull();

  // A box that throws must count as a no and not reject the caller's promise.
  window.confirm = () => {
    throw new Error('not allowed here');
  };
  vi.spyOn(console, 'error').mockImplementation(() => {});
  expect(await confirmAction()).toBe(false);
});

it('keeps a notice with an action through clicks elsewhere', async () => {
  const user = userEvent.setup();
  const onClick = vi.fn();
  renderInPage(<ErrorProvider />);
  act(() => notifyWithAction('moved', { label: 'Undo', onClick }));
  // A click elsewhere closes a snackbar that listens for it; this one has to keep its button until
  // it is used.
  await user.click(document.body);
  await user.click(screen.getByRole('button', { name: 'Undo' }));
  expect(onClick).toHaveBeenCalledOnce();
  await waitFor(() => expect(toasts()).toEqual([]));
});

// Only a missing result or an explicit success of false is a failure. An empty object passes, and
// a failure without a reason gets a general one.
it.each([
  [{ success: true }, true, []],
  [{}, true, []],
  [undefined, false, ['切换置顶失败：未知原因']],
  [{ success: false, error: 'E' }, false, ['切换置顶失败：E']],
])('judges the result %j', (result, isGood, shown) => {
  renderInPage(<ErrorProvider />);
  act(() => expect(reportResult(result, '切换置顶')).toBe(isGood));
  expect(toasts()).toEqual(shown);
});

it('asks one question after the other and gives each its own answer', async () => {
  const user = userEvent.setup();
  renderInPage(<ErrorProvider />);
  let answers: Promise<unknown> = Promise.resolve();
  act(() => {
    // All three are asked in the same step, so the later two have to wait in the queue without
    // losing their callers.
    answers = Promise.all([
      confirmAction({ title: 'One', danger: true }),
      promptInput({ title: 'Two', defaultValue: 'old' }),
      confirmAction({ title: 'Three' }),
    ]);
  });
  expect(screen.queryByText('Two')).toBeNull();
  expect(document.activeElement?.textContent).toBe('取消'); // the harmless choice of a dangerous question
  await user.click(screen.getByRole('button', { name: '确定' }));

  const field = screen.getByRole('textbox');
  expect(document.activeElement).toBe(field);
  expect(field).toHaveProperty('value', 'old');
  await user.clear(field);
  // Blanks alone don't answer: Enter is ignored, the button is disabled and the field stays open
  // for the next typing.
  await user.type(field, '   {Enter}');
  expect(screen.getByRole('button', { name: '确定' })).toHaveProperty('disabled', true);
  // The field now holds three blanks, the name and one more blank; the answer below is trimmed to
  // 'new name'.
  await user.type(field, 'new name {Enter}');

  expect(document.activeElement?.textContent).toBe('确定');
  // Escape answers a confirm question with false, the last value in the list below.
  await user.keyboard('{Escape}');
  expect(await answers).toEqual([true, 'new name', false]);
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
});

it('lets typing replace the name that it offers, but not what was typed before a look at another window', async () => {
  const user = userEvent.setup();
  renderInPage(<ErrorProvider />);
  act(() => void promptInput({ defaultValue: 'old' }));
  const field = screen.getByRole('textbox');
  // The offered 'old' is selected on the first focus, so typing replaces it. On the second focus
  // the text differs from the offer and isn't selected, so '2027' is added to 'trip'.
  await user.keyboard('trip');
  act(() => field.blur());
  act(() => field.focus());
  await user.keyboard('2027');
  expect(field).toHaveProperty('value', 'trip2027');
});

// Both rows type the same text and differ only in how they leave; a row without a selector uses
// Escape.
it.each([
  ['a click outside takes', '.MuiDialog-container', 'new'],
  ['Escape discards', undefined, null],
])('%s what was entered', async (_what, beside, expected) => {
  const user = userEvent.setup();
  renderInPage(<ErrorProvider />);
  let answer: Promise<unknown> = Promise.resolve();
  act(() => {
    answer = promptInput({ defaultValue: 'old' });
  });
  await user.keyboard('new');
  if (beside) await user.click(document.querySelector(beside) ?? document.body);
  else await user.keyboard('{Escape}');
  expect(await answer).toBe(expected);
});

it('leaves Enter to an input method that composes', async () => {
  renderInPage(<ErrorProvider />);
  const answered = vi.fn();
  // The offered name is left as it is. Enter accepts it unchanged, whereas a click outside would
  // have given null.
  act(() => void promptInput({ defaultValue: 'zhong' }).then(answered));
  const field = screen.getByRole('textbox');
  // The same key twice: during composition it belongs to the input method, after that it answers.
  await act(async () => fireEvent.keyDown(field, { key: 'Enter', isComposing: true }));
  expect(answered).not.toHaveBeenCalled();
  await act(async () => fireEvent.keyDown(field, { key: 'Enter' }));
  expect(answered).toHaveBeenCalledWith('zhong');
});

it('tells views what went wrong, and the caller too', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  let errors: ReturnType<typeof useError> | undefined;
  const View = () => {
    errors = useError();
    return null;
  };
  // Outside the provider the hook throws during rendering. What is logged on the way is silenced
  // above and cleared below, so that the later check sees only the failure of the wrapped
  // function.
  expect(() => renderInPage(<View />)).toThrow('useError must be used within ErrorProvider');

  renderInPage(
    <ErrorProvider>
      <View />
    </ErrorProvider>,
  );
  log.mockClear();
  const failure = new Error('disk full');
  const save = errors?.handleError(async (name: string) => {
    if (name === 'bad') throw failure;
    return name;
  });
  expect(await save?.('good')).toBe('good');
  // The wrapped function shows the message, logs the error and rejects with the same object, so a
  // caller can still react to it.
  await act(async () => expect(await save?.('bad').catch((error) => error)).toBe(failure));
  expect(toasts()).toEqual(['disk full']);
  expect(log).toHaveBeenCalledWith(failure);
  // With neither an error nor a message to show, a general text appears instead of an empty toast.
  act(() => errors?.showError('', ''));
  expect(toasts()).toEqual(['操作失败']);
});
