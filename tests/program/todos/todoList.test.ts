import { expect, it } from 'vitest';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { startProgram } from '../../support/program';
import { waitFor } from '../../support/waitFor';

it('creates a todo, gives it a repeat rule and subtasks, and completes todos in the list', async () => {
  const { page } = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  const stored = async (content: string) => {
    const { data } = await page.evaluate<{ data: TodoRecord[] }>('appBridge.todos.getByCreatedAt()');
    return data.find((todo) => todo.content === content);
  };
  const dialog = page.getByRole('dialog', { name: /待办事项/ });
  const list = page.locator('aside');
  const row = list.getByRole('listitem').filter({ hasText: '浇花' });

  await page.locator('[data-tour="todo"]').click();
  await list.getByText('暂无待办事项').waitFor();
  await page.getByRole('button', { name: '新建', exact: true }).click();
  await dialog.getByLabel('待办内容').fill('浇花');
  await dialog.locator('.wysiwyg-editor-content').click();
  await page.keyboard.type('the ferns too');
  await dialog.getByRole('button', { name: '创建' }).dblclick();
  await row.waitFor();
  expect(await stored('浇花')).toMatchObject({ description: 'the ferns too', repeat_type: 'none' });

  await row.click();
  await dialog.getByText('the ferns too').waitFor();
  await dialog.getByLabel('重复规则').click();
  await page.getByRole('button', { name: '每天' }).click();
  await page.mouse.click(4, 400); // beside the popover: Escape would discard the rule
  await dialog.getByPlaceholder('添加子任务').fill('阳台');
  await page.keyboard.press('Enter');
  await dialog.getByText('0/1').waitFor();
  await dialog.getByRole('button', { name: '保存' }).click();
  await row.getByText('今天').waitFor();

  await row.hover();
  await row.getByLabel('展开子任务（0/1）').click();
  await list.getByLabel('完成子任务：阳台').click();
  await expect.poll(async () => (await stored('浇花'))?.completions).not.toBe('[]');

  await page.evaluate('appBridge.createTodoWindow({})');
  const todoWindow = await waitFor('the todo window', () =>
    page
      .context()
      .pages()
      .find((candidate) => candidate.url().includes('type=todo')),
  );
  await todoWindow.getByText('浇花').waitFor();
  await page.evaluate(`appBridge.todos.create({ content: '寄信' })`);
  const letter = todoWindow.getByRole('listitem').filter({ hasText: '寄信' });
  await letter.hover();
  await letter.getByLabel('切换完成状态').dblclick();
  await letter.waitFor({ state: 'detached' });
  expect(await stored('寄信')).toMatchObject({ is_completed: 1 });
});
