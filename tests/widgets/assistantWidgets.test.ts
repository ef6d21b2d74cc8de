/*
 * Plays a widget conversation through the interface, with a scripted model server giving the
 * answers. Each round queues a skill reading, the tool calls and a closing text, then sends a
 * message and confirms the resulting card. The first round creates a widget after a broken draft;
 * the second edits it by id, and that change is then undone.
 */
import { expect, it } from 'vitest';
import { callTool } from '../support/peers/modelServer';
import { useModelServer } from '../support/peers/useModelServer';
import { startProgram } from '../support/program';

const server = useModelServer();

const widgetThatRuns = (script: string) => `<!doctype html>
<script type="application/zezar-widget">{"name":"计数器","sizes":["medium"]}</script>
<p id="text">第一版</p><script>${script}</script>`;

it('has the assistant mend a broken draft, change the widget, and takes the change back', async () => {
  const { page } = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  await page.getByRole('listitem').first().waitFor();
  await page.evaluate(`appBridge.ai.saveConfig(${JSON.stringify(server.config())})`);
  await page.keyboard.press('Control+k');
  const panel = page.getByRole('dialog', { name: '问 AI' });
  const button = (name: string) => panel.getByRole('button', { name, exact: true }).last();
  const firstPreview = panel.frameLocator('iframe').first();
  const askAndConfirm = async (...calls: ReturnType<typeof callTool>[]) => {
    // The count keeps the rounds apart: 2 in the first, 1 in the second, so the older reply can't
    // satisfy the wait.
    const reply = `已提交 ${calls.length} 次`;
    server.reply(callTool('read_skill', { skill: 'widgets' }), ...calls, reply);
    await panel.getByRole('textbox', { name: '消息' }).fill('请帮我');
    await button('发送').click();
    await panel.getByText(reply).waitFor();
    await button('发送').waitFor();
    await button('确认').click();
  };

  await askAndConfirm(
    callTool('create_widget', { code: widgetThatRuns('countAll()') }),
    callTool('create_widget', { code: widgetThatRuns('') }),
  );
  // Request 0 carries the user's message, 1 brings back the skill's text, and 2 the error of the
  // draft that calls an undefined countAll.
  expect(server.requests[1]?.text).toContain('Zezar 组件开发规范');
  expect(server.requests[2]?.text).toContain('countAll is not defined');
  await firstPreview.getByText('第一版').waitFor();
  await page.getByRole('button', { name: '计数器', exact: true }).waitFor();

  const id = await page.evaluate('appBridge.widgets.list().then(({ data }) => data[0].id)');
  const edits = [{ search: '第一版', replace: '第二版' }];
  await askAndConfirm(callTool('update_widget', { id, summary: '改文字', edits }));
  // The first preview follows the widget: it shows the new text after the edit and the old one
  // after the undo.
  await firstPreview.getByText('第二版').waitFor();
  await expect.poll(() => panel.locator('iframe').count()).toBe(2);
  await button('撤销').click();
  await firstPreview.getByText('第一版').waitFor();
});
