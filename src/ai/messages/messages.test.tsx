/*
 * Draws whole messages in both forms, the floating bubble and the page row, and checks what a
 * reader finds there: the buttons offered, the plain text, and where a click leads. The tests
 * compare the full text of the page, so anything extra that is drawn fails them too. Handlers are
 * mocks, and a test looks at them only where a click should reach one.
 */
import { screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import type { AssistantMessage, StepNode } from '../../../common/types/ai/conversation';
import { renderInPage } from '../../theme/renderInPage';
import { ChatMessageBubble } from './ChatMessageBubble';
import { ChatMessageItem } from './ChatMessageItem';

/**
 * Props that both forms need and that these tests do not vary.
 */
const SHARED = {
  userAvatar: '',
  executingActionIds: new Set<string>(),
  cardHandlers: { onExecute: vi.fn() },
  onUndoMemory: vi.fn(),
};

/**
 * Names in document order, the label first and the text where there is none, so comparisons also
 * fix the order of the buttons.
 */
const buttonNames = () =>
  screen.queryAllByRole('button').map((button) => button.ariaLabel ?? button.textContent);

/**
 * Draws an assistant's row with the given fields over an empty reply, and returns the mocks so
 * that a test can ask what was called.
 */
function showRow(fields: Partial<AssistantMessage>) {
  const handlers = { onSaveAsNote: vi.fn(), onAskFollowUp: vi.fn(), onOpenSource: vi.fn() };
  renderInPage(
    <ChatMessageItem {...SHARED} {...handlers} message={{ role: 'assistant', content: '', ...fields }} />,
  );
  return handlers;
}

// Rows without an ending are judged by their text, with leading spaces ignored; a stored ending
// outranks the text, so a reply that merely quotes a limit counts as complete. A failed reply can
// be continued only if words came before the notice. Anything but the last reply keeps copying
// alone.
it.each<[string, boolean, string[], AssistantMessage['ending']?]>([
  ['好', true, ['复制', '重新生成']],
  ['回复达到当前最大 token 限制，可能未完整输出。', true, ['复制', '重新生成', '继续']],
  [' ❌ 密钥无效', true, ['复制', '重新生成', '重试']],
  ['❌ 密钥无效', false, ['复制']],
  ['❌ 不要用这种写法：回复达到上限', true, ['复制', '重新生成'], 'complete'],
  ['前半句', true, ['复制', '重新生成', '继续'], 'truncated'],
  ['前半句\n\n⚠️ 网络请求失败', true, ['复制', '重新生成', '继续', '重试'], 'failed'],
  ['\n\n⚠️ 网络请求失败', true, ['复制', '重新生成', '重试'], 'failed'],
])('offers under "%s" (the last: %s) %j', (content, isLast, names, ending) => {
  const handlers = { onRetry: vi.fn(), onContinue: vi.fn() };
  renderInPage(
    <ChatMessageBubble
      {...SHARED}
      {...handlers}
      message={{ role: 'assistant', content, ending }}
      isLastAssistant={isLast}
    />,
  );
  expect(buttonNames()).toEqual(names);
});

// Read as Markdown or HTML, the text would lose its asterisks and tags, and the comparison would
// fail.
it('shows what the user has written as it was typed', () => {
  const handlers = { onSaveAsNote: vi.fn(), onAskFollowUp: vi.fn(), onOpenSource: vi.fn() };
  const content = '第一行\n  2*3*4\n<b>x</b>';
  renderInPage(<ChatMessageItem {...SHARED} {...handlers} message={{ role: 'user', content }} />);
  expect(document.body.textContent).toBe(content);
});

// The exact match shows that the bracketed note is gone, while both sources appear and only the
// note is a button.
it('shows nothing of notes about cards, and leads to notes but not to memories', () => {
  showRow({
    content: '[本条回复实际生成的确认卡：无]',
    contextSources: [
      { type: 'relatedNote', id: 1, label: '相关：计划' },
      { type: 'memory', id: 2, label: '记忆：简洁' },
    ],
  });
  expect(document.body.textContent).toBe('相关：计划记忆：简洁');
  expect(buttonNames()).toEqual(['相关：计划']);
});

it('draws the steps of a long text, open where they still run', async () => {
  const chapter = { parentId: 'root', stepType: 'section' };
  const steps: StepNode[] = [
    { id: 'root', stepType: 'root', title: '小说', status: 'done', meta: { total: 3, noteId: 7 } },
    {
      ...chapter,
      id: 'a',
      title: '一',
      status: 'done',
      content: '开头',
      meta: { words: 80, targetWords: 100 },
    },
    { ...chapter, id: 'b', title: '二', status: 'running', content: '中间' },
  ];
  const { onOpenSource } = showRow({ steps });
  // One finished chapter of a total of 3 gives 1/3. Chapter 二 follows the word count at once, so
  // the text of the finished chapter is still folded away, while that of the running one shows.
  expect(document.body.textContent).toMatch(/^小说1\/3 章一80\/100 字二中间/);
  await userEvent.click(screen.getByText('一'));
  // `getByText` throws if the text is missing, so this line is a check in itself.
  screen.getByText('开头');
  await userEvent.click(screen.getByText('已保存为笔记：点击打开'));
  // The note's id is the number 7 in the step and reaches the handler as a string.
  expect(onOpenSource).toHaveBeenCalledWith('7');
});
