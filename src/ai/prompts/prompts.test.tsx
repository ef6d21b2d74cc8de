/*
 * Tests the quick prompts and the ticker through the page as a user meets them, and checks the
 * result in the real preferences store. Questions to the user are answered by a subscriber to the
 * notify events, which each test that needs one sets up for itself. Each test of the editor first
 * sets aiQuickPromptSets, as the store is shared between them.
 */
import { act, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { usePrefsStore } from '../../store/usePrefsStore';
import { renderInPage } from '../../theme/renderInPage';
import { subscribeNotify } from '../../ui/notify/notify';
import { CapabilityTicker } from './CapabilityTicker';
import { QuickPromptsEditor } from './QuickPromptsEditor';

// The last test fakes the timers; left so, they could stall whatever waits for a real one.
afterEach(() => vi.useRealTimers());

const button = (name: string) => screen.getByRole<HTMLButtonElement>('button', { name });
const storedSets = () => usePrefsStore.getState().aiQuickPromptSets;

it("stores the changed list of one scope, and brings its defaults back, for the user's own only after a yes", async () => {
  // Taken one by one: the first question gets a no, the second a yes. Deleting '乙' uses up
  // neither, because an untouched default is removed without asking.
  const answers = [false, true];
  onTestFinished(
    subscribeNotify((event) => event.type === 'confirm' && event.resolve(answers.shift() === true)),
  );
  usePrefsStore.setState({ aiQuickPromptSets: { general: [] } });
  // They carry no ids, so they become preset-0, preset-1 and preset-2.
  const defaults = [...'甲乙丙'].map((label) => ({ label, prompt: `问${label}` }));
  renderInPage(<QuickPromptsEditor scope="note" defaults={defaults} onSelect={vi.fn()} />);
  await userEvent.click(button('管理 Prompt 快捷方式'));
  await userEvent.click(button('删除快捷方式：乙'));
  await userEvent.click(button('编辑快捷方式：甲'));
  // Goes to the name field, which the form focuses when it opens. The name is then a single space,
  // which counts as empty.
  await userEvent.keyboard('{Backspace} ');
  expect(button('保存').disabled).toBe(true);
  // The name is now ' 丁', and saving trims it.
  await userEvent.keyboard('丁{Enter}');
  await userEvent.click(button('编辑快捷方式：丙'));
  await userEvent.type(screen.getByLabelText('Prompt 内容'), '戊');
  await userEvent.click(button('保存'));
  // '丙' keeps preset-2 although '乙' before it is gone, because the ids are stored with the list.
  const own = [
    { id: 'preset-0', label: '丁', prompt: '问甲' },
    { id: 'preset-2', label: '丙', prompt: '问丙戊' },
  ];
  expect(storedSets().note).toEqual(own);
  await userEvent.click(button('恢复默认'));
  expect(storedSets().note).toEqual(own);
  await userEvent.click(button('恢复默认'));
  // Restoring removes the scope's key instead of storing an empty list, and leaves the other scope
  // as it was.
  expect(storedSets()).toEqual({ general: [] });
});

it('deletes a shortcut, but none that another window adds while it asks', async () => {
  const mine = { id: 'a', label: '甲', prompt: '问甲' };
  const other = { id: 'b', label: '乙', prompt: '问乙' };
  usePrefsStore.setState({ aiQuickPromptSets: { note: [mine] } });
  onTestFinished(
    subscribeNotify((event) => {
      // Changes the store while the question stands. The deletion must work on this newer state,
      // or both '乙' and the canvas list would be lost.
      usePrefsStore.setState({ aiQuickPromptSets: { note: [mine, other], canvas: [other] } });
      if (event.type === 'confirm') event.resolve(true);
    }),
  );
  renderInPage(<QuickPromptsEditor scope="note" defaults={[]} onSelect={vi.fn()} />);
  await userEvent.click(button('管理 Prompt 快捷方式'));
  await userEvent.click(button('删除快捷方式：甲'));
  expect(storedSets()).toEqual({ note: [other], canvas: [other] });
});

it('keeps a prompt whose form is left in another way than by its buttons', async () => {
  usePrefsStore.setState({ aiQuickPromptSets: {} });
  const { unmount } = renderInPage(<QuickPromptsEditor defaults={[]} onSelect={vi.fn()} />);
  const typeNew = async (text: string) => {
    await userEvent.click(button('新增 Prompt 快捷方式'));
    await userEvent.type(screen.getByLabelText('Prompt 内容'), text);
  };
  await typeNew('问甲');
  await userEvent.click(button('关闭快捷方式编辑面板'));
  await typeNew('问乙');
  // Cancelling is an answer, so '问乙' is not kept. It leads to the list, from which the next click
  // returns to the chips.
  await userEvent.click(button('取消'));
  await userEvent.click(button('完成'));
  await typeNew('问丙');
  unmount();
  // The ids are random and are left out of the comparison. The names come from the prompts, as
  // none was typed.
  expect(storedSets().general).toMatchObject([
    { label: '问甲', prompt: '问甲' },
    { label: '问丙', prompt: '问丙' },
  ]);
});

it('types one example after the other, and runs no timer while it is paused', () => {
  vi.useFakeTimers();
  const { rerender } = renderInPage(<CapabilityTicker onSelect={vi.fn()} />);
  // The first letter comes at 120 ms, the second at 205 and the third at 290.
  act(() => vi.advanceTimersByTime(120 + 2 * 85));
  expect(button('试试 AI：做组件').textContent).toBe('试试：做一个');
  act(() => vi.advanceTimersByTime(2000));
  rerender(<CapabilityTicker paused onSelect={vi.fn()} />);
  // While paused, the text stands there whole instead of letter by letter.
  expect(button('试试 AI：写长文').textContent).toBe('试试：分章节写一部 6 万字小说');
  expect(vi.getTimerCount()).toBe(0);
});
