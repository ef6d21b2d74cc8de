/*
 * Measures what a key in the composer and a draft of a streamed reply cost the main thread, in a
 * conversation of 500 messages and in one of 50. The conversations are written straight into a
 * database before the program starts on its folder. Both sides share one page, so each measurement
 * first opens its own conversation and lets it settle. Only then does the given work run, which
 * decides itself what is measured and returns the time for one key or one draft.
 */
import path from 'node:path';
import type { Page } from 'playwright-core';
import type { DisplayMessage } from '../../common/types/ai/conversation';
import { ConversationDAO } from '../../core/dao/ConversationDAO';
import { DatabaseManager } from '../../core/dao/DatabaseManager';
import { useModelServer } from '../../tests/support/peers/useModelServer';
import { startProgram } from '../../tests/support/program';
import { BridgeConversation } from '../../tests/support/screens/assistant';
import { compare } from './support/compare';
import { watchMainThread } from './support/mainThread';
import { makeNoteFolder } from './support/noteFolder';

const KEYS = 30;
const DRAFTS = 20;

const server = useModelServer();

compareLengths('A key in the composer', async (page, measure) => {
  const field = page.getByRole('textbox', { name: '消息' });
  // Replaces what the last round typed, so each starts from one letter, and puts the focus where
  // the keyboard will type.
  await field.fill('a');
  // The pause between the keys gives the page time to handle each one by itself.
  return (await measure(() => page.keyboard.type('a'.repeat(KEYS), { delay: 60 }))) / KEYS;
});

compareLengths('A draft of the reply', async (page, measure) => {
  // Each piece, such as `第007`, has four characters, the size of a chunk. The number tells how far
  // the reply has come.
  const pieces = Array.from({ length: 400 }, (_, number) => `第${String(number).padStart(3, '0')}`);
  server.replyWith(pieces.join(''), { latency: 100, chunkSize: 4 });
  await page.getByRole('textbox', { name: '消息' }).fill('问');
  await page.keyboard.press('Enter');
  // Waits for the eleventh piece, so that sending the question and the start of the reply stay out
  // of the measurement.
  await page.locator('[aria-busy]').getByText('第010').waitFor();
  // Nothing is done here but wait for two seconds, the time of 20 drafts at 100 ms each.
  const time = await measure(() => new Promise((resolve) => setTimeout(resolve, DRAFTS * 100)));
  // Most of the 400 pieces are still to come. Without a stop they would run on into the next
  // measurement.
  await page.getByRole('button', { name: '停止生成' }).click();
  await page.getByText('已手动停止').waitFor();
  return time / DRAFTS;
});

type Work = (page: Page, measure: Awaited<ReturnType<typeof watchMainThread>>) => Promise<number>;

function compareLengths(title: string, work: Work): void {
  compare(`${title}, in a conversation of 500 messages`, {
    unit: 'µs',
    rounds: 3,
    prepare: async () => {
      const { page } = await startProgram({ userDataFolder: await makeConversations([500, 50]) });
      await new BridgeConversation(page).ask('ai.saveConfig', server.config());
      await page.locator('[data-tour="ai"]').click();
      const measure = await watchMainThread(page);
      const side = (index: number, name: string) => ({
        name,
        measure: async () => {
          // The index is the place in the list, so it depends on the order that
          // `makeConversations` brings about.
          await page.getByRole('complementary').getByRole('listitem').nth(index).click();
          // Keeps the drawing of the opened conversation out of the measured work.
          await page.waitForTimeout(2000);
          return work(page, measure);
        },
      });
      return { program: side(0, '500 messages'), baseline: side(1, '50 messages') };
    },
  });
}

/** The longest is listed first. */
async function makeConversations(lengths: readonly number[]): Promise<string> {
  const folder = await makeNoteFolder(1);
  const manager = new DatabaseManager();
  await manager.initialize(path.join(folder, 'database', 'zezar.db'));
  const conversations = new ConversationDAO(manager);
  for (const length of lengths) {
    const messages = Array.from({ length }, (_, number): DisplayMessage => {
      return number % 2 === 0
        ? { role: 'user', content: `问题 ${number}` }
        : { role: 'assistant', content: '这是**回答**：\n\n- 第一点\n- 第二点' };
    });
    conversations.upsert({ id: `of-${length}`, title: `${length}` });
    // The length also serves as the time of the last change. 500 is later than 50, which puts the
    // longer conversation first.
    conversations.saveSession(`of-${length}`, { messages, updatedAt: length });
  }
  manager.close();
  return folder;
}
