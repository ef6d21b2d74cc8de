/*
 * Checks the search of the settings at two levels: searchSettings by its labels, scores and order,
 * then SettingsSearchBox as a user works it with the keyboard. The expected rows are real entries
 * of the index, so renaming a setting or changing its keywords can change them.
 */
import { screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { renderInPage } from '../../theme/renderInPage';
import { SettingsSearchBox } from './SettingsSearchBox';
import { searchSettings } from './searchSettings';

// Blanks only separate words: " DARK  主题" becomes "dark" and "主题", worth 1 and 10 for the row 主题,
// hence 11.
it.each([
  ['  ', []],
  ['语言', ['语言 10', '识别语言 4']],
  [' DARK  主题', ['主题 11']],
  ['高级', ['高级设置 4', '自定义温度 1', '限制最大输出长度 1', '全量检查同步 1']],
  ['从备份恢复', ['从备份恢复 10']],
  ['主题模式', ['主题 1']],
])('"%s" finds %j', (query, found) => {
  expect(searchSettings(query).map(({ label, score }) => `${label} ${score}`)).toEqual(found);
});

it('offers the best sixteen, equal ones in the order of the sections', () => {
  const labels = searchSettings('a').map(({ label }) => label);
  expect(labels).toHaveLength(16);
  expect(labels.slice(0, 5)).toEqual([
    '切换问 AI 窗口',
    '用 Zezar 打开的文件',
    'AI 摘要',
    'AI 自动标签',
    'AI',
  ]);
});

it('is walked with the keys, and keeps Escape to itself', async () => {
  // An arrow key scrolls to its result, and a DOM without layout, such as jsdom, lacks this
  // method.
  Element.prototype.scrollIntoView = () => {};
  const onNavigate = vi.fn();
  const heard = vi.fn();
  renderInPage(<SettingsSearchBox onNavigate={onNavigate} />);
  const field = screen.getByRole<HTMLInputElement>('combobox');
  // Two results are found and the first is active, so one step up wraps round to the second.
  await userEvent.type(field, '语言{ArrowUp}{Enter}');
  expect(onNavigate).toHaveBeenCalledWith(expect.objectContaining({ tab: 4, label: '识别语言' }));
  expect(screen.queryByRole('listbox')).toBeNull();

  await userEvent.type(field, 'zzz');
  screen.getByText('没有找到相关设置，试试其他关键词');
  window.addEventListener('keydown', heard, { once: true });
  await userEvent.keyboard('{Escape}');
  expect(field.value).toBe('');
  expect(heard).not.toHaveBeenCalled();
});
