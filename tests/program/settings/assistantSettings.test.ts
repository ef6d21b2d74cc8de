/*
 * Works through the settings for memory, speech and AI in the Chinese interface. One program
 * serves all tests, so what one of them sets stays set for the next. The hub is handed to the
 * program as its model host, while the model server gives replies that are queued beforehand and
 * records the requests. Since notices may vanish quickly, shown is started together with the
 * action that causes them where that matters.
 */
import path from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { ModelHub } from '../../support/models/ModelHub';
import { HEARD } from '../../support/models/speechModel';
import { MODEL_KEY } from '../../support/peers/modelServer';
import { useModelServer } from '../../support/peers/useModelServer';
import { type Program, startProgram } from '../../support/program';
import { openSettingsTab } from '../../support/screens/settings';
import { speakInto } from '../../support/spokenFiles';

const server = useModelServer();
const hub = new ModelHub();
let program: Program;

const button = (name: string) => program.page.getByRole('button', { name, exact: true });
/** The page itself looks, and so can't miss a notice that stands for three seconds only. */
const shown = (text: string) =>
  program.page.waitForFunction(
    (wanted) => Reflect.get(globalThis, 'document').body.textContent.includes(wanted),
    text,
  );

async function choose(field: string, option: string) {
  await program.page.getByRole('combobox', { name: field }).click();
  await program.page.getByRole('option', { name: option }).click();
}

beforeAll(async () => {
  // Must come before the program, whose environment takes hub.url.
  await hub.start();
  program = await startProgram({
    env: { LC_ALL: 'zh_CN.UTF-8', LANGUAGE: 'zh_CN', ZEZAR_MODEL_HOSTS: hub.url },
  });
  await program.page.emulateMedia({ reducedMotion: 'reduce' });
});

afterAll(() => Promise.all([program.stop(), hub.stop()]));

it('runs the memory, and finds, corrects and deletes what it holds', async () => {
  const { page } = program;
  const panel = await openSettingsTab(page, '记忆引擎');
  await shown('运行中');
  await page.evaluate(`appBridge.mem0.add({
    userId: 'current_user', content: 'Drinks espresso every morning', options: { memoryLayer: 'profile' },
  })`);
  await panel.getByRole('button', { name: /^偏好/ }).click();
  // The stored sentence says espresso and never coffee, so it can only be found by its meaning.
  await panel.getByPlaceholder('搜索记忆').fill('coffee');
  await page.keyboard.press('Enter');
  // Looked up afresh at each use, so it still fits after the edit. The relevance label occurs on
  // search results.
  const found = panel.getByRole('listitem').filter({ hasText: '相关度' });
  await found.click({ button: 'right' });
  await page.getByRole('menuitem', { name: '编辑' }).click();
  await page.getByLabel('记忆内容').fill(' Drinks a latte ');
  await button('保存').click();
  await found.getByText('Drinks a latte').click({ button: 'right' });
  await page.getByRole('menuitem', { name: '删除' }).click();
  await shown('没有找到相关记忆');
  // An empty search could also mean that nothing matched; without the search the list shows that
  // the memory is really gone.
  await button('清除搜索').click();
  await shown('还没有记忆');
});

it('downloads the speech model, and writes down a file that has to be decoded first', async () => {
  await program.page.evaluate('appBridge.stt.saveConfig({ enabled: true })');
  const panel = await openSettingsTab(program.page, '语音转文字');
  await shown('已开启');
  await panel.getByRole('button', { name: '本机离线' }).click();
  await choose('识别语言', 'English');
  await button('下载离线模型').click();
  await shown('模型已就绪，现在可以断网转写。');
  const { wav } = speakInto(path.join(program.userDataFolder, 'audio'));
  // The wait begins with the upload, not after it, so that the result can't come and go unseen.
  await Promise.all([shown(HEARD.en), panel.locator('[type=file]').setInputFiles(wav)]);
});

it('sets up a model and tests it, after which it answers an example that the user sends', async () => {
  const { page } = program;
  const panel = await openSettingsTab(page, 'AI');
  await choose('AI 提供商', '自定义');
  await panel.getByRole('switch', { name: '启用 AI' }).click();
  await panel.getByLabel('API 密钥', { exact: true }).fill(MODEL_KEY);
  await panel.getByLabel('API 地址').fill(server.config().apiUrl);
  await panel.getByLabel('模型名称').fill('test-model');
  // Queued before the click, because the connection test asks at once.
  server.reply('Hi', '先交周报。');
  await Promise.all([shown('自定义连接测试成功'), button('测试连接').click()]);

  await panel.getByRole('group', { name: '规划待办' }).getByRole('button', { name: '试一试' }).click();
  const input = page.getByRole('dialog', { name: '问 AI' }).getByRole('textbox');
  await expect.poll(() => input.inputValue()).toContain('逾期的待办');
  // Still only the request of the connection test: the example has been filled in, but not sent.
  expect(server.requests).toHaveLength(1);
  await input.press('Enter');
  await shown('先交周报。');
  // Index 1 is the question itself, which must use the model name entered above.
  expect(server.requests[1]?.body.model).toBe('test-model');
  // The key has by now been typed, tested and used, and must not have reached the program's output
  // on the way.
  expect(program.output()).not.toContain(MODEL_KEY);
});
