/*
 * Renders the toolbar beside a text field and works it by mouse and keyboard as a user would. Host
 * callbacks are mocks, so the tests see which Markdown or prefix a tool hands over. The width of
 * the bar is faked, which decides whether a tool stands in the row or in the overflow menu.
 */
import { screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { createMarkdownRenderer } from '../../markdown/createMarkdownRenderer';
import { useStore } from '../../store/useStore';
import { renderInPage } from '../../theme/renderInPage';
import { keepKeyboard } from '../../utils/dom/keepKeyboard';
import { NoteEditorToolbar, type NoteEditorToolbarProps } from './NoteEditorToolbar';

const WIDE = 2000;
const NARROW = 150;

beforeAll(keepKeyboard);

/**
 * To be set before open(), so that the first measurement already sees it.
 */
let barWidth = WIDE;
beforeEach(() => {
  barWidth = WIDE;
  // A test DOM does no layout, so the width has to come from here. The getter reads the variable
  // at each call.
  vi.spyOn(HTMLElement.prototype, 'clientWidth', 'get').mockImplementation(() => barWidth);
});
afterEach(() => {
  vi.restoreAllMocks();
  // The store is shared by the tests, and an order left in it would change the next toolbar.
  useStore.setState({ toolbarOrder: null });
});

/**
 * Given props come last and replace the mocks, even with undefined.
 */
function open(props: Partial<NoteEditorToolbarProps> = {}) {
  const host = { onInsert: vi.fn(), onBlockFormat: vi.fn(), onClearFormat: vi.fn() };
  renderInPage(
    <>
      <textarea aria-label="text" />
      <NoteEditorToolbar {...host} {...props} />
    </>,
  );
  return { ...host, user: userEvent.setup() };
}

const button = (name: string) => screen.getByRole('button', { name });

/** Each tool is used below a line of text, and must give what its name says. */
it.each([
  ['粗体', undefined, 'strong'],
  ['斜体', undefined, 'em'],
  ['删除线', undefined, 's'],
  ['行内代码', undefined, 'code'],
  ['高亮', undefined, 'mark'],
  ['链接', undefined, 'a[href="https://example.org"]'],
  ['行内公式 $…$', undefined, '[data-latex="E = mc^2"]'],
  ['独立公式 $$…$$', undefined, '[data-latex="\\\\frac{a}{b}"]'],
  ['表格', undefined, 'td'],
  ['代码块', undefined, 'pre'],
  ['分割线', undefined, 'p + hr'],
  ['双链 [[笔记标题]]', undefined, '.markdown-wiki-link'],
  ['彩色文本', '绿色', '[style*="#22c55e"], [style*="34, 197, 94"]'],
  ['提示框', /警告/, '.markdown-callout-warning'],
])('%s writes what it is called after', async (tool, option, selector) => {
  const { user, onInsert } = open();
  await user.click(button(tool));
  if (option) await user.click(screen.getByRole('menuitem', { name: option }));
  const [prefix, suffix, placeholder] = onInsert.mock.calls[0] ?? [];
  // Puts a real address where the link tool leaves "(url)", so that the href can be matched.
  const markdown = `${prefix}${placeholder}${suffix}`.replace('(url)', '(https://example.org)');
  const page = document.createElement('div');
  // The rule is put right behind the text, without a line break. Dashes directly below a line
  // would make it a heading, so "p + hr" proves that the tool brings its own blank line.
  page.innerHTML = createMarkdownRenderer().render(`文字${tool === '分割线' ? '' : '\n'}${markdown}`);
  expect(page.querySelector(selector), page.innerHTML).not.toBeNull();
});

it('gives lines their prefixes, through the insertion where the host knows no other way', async () => {
  const { user, onBlockFormat } = open();
  await user.click(button('任务列表'));
  await user.click(button('标题'));
  await user.click(screen.getByRole('menuitem', { name: '标题 3' }));
  await user.click(button('标题'));
  // Plain text is the empty prefix, which takes the heading away.
  await user.click(screen.getByRole('menuitem', { name: '正文' }));
  expect(onBlockFormat.mock.calls).toEqual([['- [ ] '], ['### '], ['']]);
});

it('inserts the prefix of a line where the host cannot switch it', async () => {
  // An explicit undefined brings in the toolbar's default, which sends the prefix through
  // onInsert.
  const { user, onInsert } = open({ onBlockFormat: undefined });
  await user.click(button('引用'));
  expect(onInsert).toHaveBeenCalledWith('> ', '', '');
});

it('offers no command that it cannot carry out', () => {
  // A stored order may hold ids that do not work here. "constructor" is a name that plain objects
  // inherit, so a careless lookup would take it for a command.
  useStore.setState({ toolbarOrder: ['aiChat', 'constructor', 'bold'] });
  open();
  const tools = screen.getAllByRole('button').map((tool) => tool.getAttribute('aria-label'));
  expect(tools[0]).toBe('粗体');
  // A button without a label would be a command that was not recognized.
  expect(tools).not.toContain(null);
  for (const name of ['自由提问', '录音', '块多选']) {
    expect(tools).not.toContain(name);
  }
});

it('works on the text that has the focus, also when a tool comes out of the menu', async () => {
  barWidth = NARROW;
  const { user, onClearFormat } = open();
  const text = screen.getByRole('textbox');
  // Notes what has the focus at the moment the tool runs; looking afterwards would not show
  // whether the menu had closed in time.
  const focusedAtWork: (Element | null)[] = [];
  onClearFormat.mockImplementation(() => focusedAtWork.push(document.activeElement));
  await user.click(text);
  await user.click(button('标题'));
  await user.keyboard('{Escape}');
  expect(document.activeElement).toBe(text);

  // The closed menu stays mounted, but queries by role pass over hidden elements.
  expect(screen.queryByRole('button', { name: '清除格式' })).toBeNull();
  await user.click(button('更多'));
  await user.click(button('清除格式'));
  expect(focusedAtWork).toEqual([text]);
  await waitFor(() => expect(screen.queryByRole('button', { name: '清除格式' })).toBeNull());
});

it('keeps the dialog of a tool open when the menu around the tool closes', async () => {
  barWidth = NARROW;
  const image = { imagePath: 'images/1.png', fileName: '猫.png' };
  startFakeCore({ 'image:select-file': () => ({ success: true, data: image }) });
  const { user, onInsert } = open();
  await user.click(button('更多'));
  await user.click(button('插入图片'));
  const dialog = await screen.findByRole('dialog');
  // The dialog belongs to a tool inside the menu, and would vanish with it if closing unmounted
  // the tools.
  await waitFor(() => expect(screen.queryByRole('toolbar', { name: '更多' })).toBeNull());
  await user.click(within(dialog).getByText('从文件选择'));
  await waitFor(() => expect(onInsert).toHaveBeenCalledWith('![猫.png](images/1.png)', '', ''));
});

it('is one stop for the Tab key, and the arrow keys go from tool to tool', async () => {
  const { user } = open();
  await user.click(screen.getByRole('textbox'));
  await user.tab();
  expect(document.activeElement).toBe(button('标题'));
  // Two steps right: from heading over bold to italic.
  await user.keyboard('{ArrowRight}{ArrowRight}');
  expect(document.activeElement).toBe(button('斜体'));
  await user.tab();
  expect(document.activeElement).toBe(document.body);
  // Coming back lands on the tool used last, not on the first.
  await user.tab({ shift: true });
  expect(document.activeElement).toBe(button('斜体'));
  // Left of the first tool the walk goes on at the last one.
  await user.keyboard('{Home}{ArrowLeft}');
  expect(document.activeElement).toBe(button('清除格式'));
});

it('switches the view while the tools are off', async () => {
  const onViewModeChange = vi.fn();
  const { user } = open({ disabled: true, viewMode: 'preview', onViewModeChange });
  expect(button('粗体')).toHaveProperty('disabled', true);
  expect(button('预览模式').getAttribute('aria-pressed')).toBe('true');
  await user.click(button('分屏模式'));
  expect(onViewModeChange).toHaveBeenCalledWith('split');
});
