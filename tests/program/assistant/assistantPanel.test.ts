/*
 * Puts questions to the assistant of a running program while a scripted model server answers,
 * first in the panel beside an open note, then on the assistant's own page. Both tests share the
 * one program from beforeAll. Requests over the bridge set up the data and read it back, while
 * clicks and keys go through the window, so that what is shown and what is stored are checked
 * apart.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { NoteRecord } from '../../../common/types/notes/note';
import { callTool } from '../../support/peers/modelServer';
import { useModelServer } from '../../support/peers/useModelServer';
import { type Program, startProgram } from '../../support/program';
import { BridgeConversation } from '../../support/screens/assistant';
import { RICH_TEXT } from '../../support/screens/editors';
import { openView } from '../../support/screens/views';

const server = useModelServer();
let program: Program;

beforeAll(async () => {
  program = await startProgram();
  await program.page.getByRole('listitem').first().waitFor();
});
afterAll(() => program.stop());

it('answers about the open note, stops, goes on, and edits the note after a "好的"', async () => {
  const { page } = program;
  const core = new BridgeConversation(page);
  await core.ask('ai.saveConfig', server.config());
  type Note = { readonly data: NoteRecord };
  const { id } = (await core.ask<Note>('notes.create', { title: '计划', content: '周三开会' })).data;
  const readNote = async () => (await core.ask<Note>('notes.getById', id)).data.content.trim();
  await page.getByRole('listitem').filter({ hasText: '周三开会' }).click();
  await page.locator(RICH_TEXT).waitFor();

  await page.getByRole('button', { name: '打开 ZezarAI' }).click();
  const panel = page.getByRole('dialog', { name: '问 AI' });
  const say = async (text: string) => {
    await panel.getByRole('textbox').fill(text);
    await panel.getByRole('textbox').press('Enter');
  };
  // The answer is 4 + 500 × 4 = 2004 characters long and comes slowly in small pieces, so it is
  // still being written when the stop button is clicked.
  server.replyWith(`让我想想${'，再想想'.repeat(500)}`, { latency: 50, chunkSize: 4 });
  await say('会议推迟一天');
  await panel.getByText('让我想想').waitFor();
  await panel.getByRole('button', { name: '停止生成' }).click();
  expect(server.requests[0]?.text).toContain('周三开会');

  // Two tool calls and a closing sentence, one reply for each request after going on. The edit
  // stays a proposal until it is confirmed, so the stored note must still be the old one after
  // them.
  server.reply(
    callTool('read_skill', { skill: 'notes' }),
    callTool('edit_note', { id, edits: [{ find: '周三', replace: '周四' }] }),
    '我准备把会议改到周四。',
  );
  await panel.getByRole('button', { name: '继续', exact: true }).click();
  await panel.getByPlaceholder('回复「好的」即可确认').waitFor();
  expect(await readNote()).toBe('周三开会');

  // Words typed between proposal and confirmation must survive: the edit replaces just 周三, so
  // 周三开会，带电脑 becomes 周四开会，带电脑.
  await page.locator(RICH_TEXT).getByText('周三开会').click();
  await page.keyboard.press('End');
  await page.keyboard.insertText('，带电脑');
  await say('好的');
  await page.locator(RICH_TEXT).getByText('周四开会，带电脑').waitFor();
  expect(await readNote()).toBe('周四开会，带电脑');
  // The stopped request and the three replies above make 4, so the confirmation itself asks the
  // model nothing.
  expect(server.requests).toHaveLength(4);
});

it('takes the words of who comes back to the page of the assistant, and begins anew there', async () => {
  const { page } = program;
  const field = page.locator('main').getByRole('textbox', { name: '消息' });
  await openView(page, 'ai');
  await field.waitFor();
  await openView(page, 'notes');
  await page.locator(RICH_TEXT).click();
  await page.keyboard.type('written elsewhere');

  await openView(page, 'ai');
  await page.waitForTimeout(300);
  // Nothing is clicked first, so the keys reach the field only if opening the page has put the
  // focus there.
  await page.keyboard.type('one');
  await expect.poll(() => field.inputValue()).toBe('one');
  await field.fill('');
  await page.getByRole('button', { name: '新对话', exact: true }).click();
  await page.waitForTimeout(300);
  await page.keyboard.type('two');
  await expect.poll(() => field.inputValue()).toBe('two');
});
