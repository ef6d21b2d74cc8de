/*
 * Runs the whole program against a model server whose replies are scripted, and talks to the
 * assistant through the page's bridge instead of its panel. `server.reply` queues the model's
 * turns, and `server.requests` shows what the program sent for each, including the results of
 * tools. The tests share one program and one conversation, so each looks at its own notes and at
 * the last card.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { NoteRecord } from '../../../common/types/notes/note';
import { callTool } from '../../support/peers/modelServer';
import { useModelServer } from '../../support/peers/useModelServer';
import { type Program, startProgram } from '../../support/program';
import { BridgeConversation } from '../../support/screens/assistant';

const server = useModelServer();
let program: Program;
let chat: BridgeConversation;

beforeAll(async () => {
  program = await startProgram();
  chat = new BridgeConversation(program.page);
  await chat.ask('ai.saveConfig', server.config());
});

afterAll(() => program.stop());

it('reads a note, proposes an edit and makes it once, after the yes', async () => {
  type Note = { readonly data: NoteRecord };
  const { id } = (await chat.ask<Note>('notes.create', { title: '计划', content: '周三开会' })).data;
  const readNote = async () => (await chat.ask<Note>('notes.getById', id)).data.content;
  server.reply(
    callTool('read_skill', { skill: 'notes' }),
    callTool('read_note', { id }),
    callTool('edit_note', { id, edits: [{ find: '周三', replace: '周四' }] }),
    '我准备把会议改到周四。',
  );

  expect(await chat.send('会议推迟一天')).toMatchObject({ success: true, pendingCards: 1 });
  // The first request is answered with `read_skill`, the second with `read_note`, so the third is
  // the one that carries the note's content.
  expect(server.requests[2]?.text).toContain('周三开会');
  // The edit is only proposed so far; the note must not change before the card is confirmed.
  expect(await readNote()).toBe('周三开会');

  const card = await chat.lastCard();
  // The array awaits its entries in order: the first confirmation makes the edit, the second finds
  // it done and is turned down.
  expect([await chat.confirm(card), await chat.confirm(card)]).toEqual([true, false]);
  expect(await readNote()).toBe('周四开会');
});

it('refuses a drawing in SVG once the user has switched that off', async () => {
  await program.page.waitForFunction(() => '__zezarCanvasCheck' in globalThis);
  const source =
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 90 90"><circle cx="45" cy="45" r="40"/></svg>';
  const canvas = { children: [{ type: 'svg', props: { source } }] };
  // Sends the same drawing each time, so only the switch can explain a different outcome. Both
  // replies are queued anew for each run.
  const compose = async (canvasSvgEnabled: boolean) => {
    await chat.ask('ai.saveConfig', { canvasSvgEnabled });
    server.reply(callTool('submit_canvas', { canvas }), '完成');
    return chat.ask('ai.composeCanvas', 'request', '画一个圆');
  };
  expect(await compose(false)).toMatchObject({ success: false, error: expect.stringContaining('SVG') });
  expect(await compose(true)).toMatchObject({ success: true });
});

it('has the page try a canvas, and fails the card that a vanished page had begun', async () => {
  await program.page.waitForFunction(() => '__zezarCanvasCheck' in globalThis);
  // The first whiteboard has no canvas and fails the check in the page. The error goes back to the
  // model, which answers with a second, complete one.
  server.reply(
    callTool('read_skill', { skill: 'canvas' }),
    callTool('create_whiteboard', { title: '空的' }),
    callTool('create_whiteboard', { title: '流程', canvas: { type: 'text', props: { text: '开始' } } }),
    '画好了。',
  );
  await chat.send('画一张图');
  expect(server.requests[2]?.text).toContain('画布没有通过渲染检查');
  const card = await chat.lastCard();
  expect(card.summary).toBe('创建画布「流程」');

  await chat.begin(card);
  // The wait for `load` begins together with the reload, so the event cannot slip by in between.
  await Promise.all([program.page.waitForEvent('load'), program.page.evaluate('location.reload()')]);
  // The card turns to failed some time after the reload, so it is asked for repeatedly.
  await expect
    .poll(() => chat.lastCard())
    .toMatchObject({ status: 'failed', error: expect.stringContaining('被中断') });
});
