/*
 * Tests the canvas and annotation jobs through the chat service, against a model server whose
 * replies are queued in advance. The replies are used in order, one for each request, so a queue
 * also describes how the model reacts to each verdict.
 */
import { describe, expect, it } from 'vitest';
import { callTool } from '../../../../tests/support/peers/modelServer';
import { useTestChat } from '../testChat';

const world = useTestChat();
const { server } = world;

describe('composeCanvas', () => {
  // The checker below knows just one bad text, "坏"; all other sources count as drawn.
  const submit = (mermaid: string) => callTool('submit_canvas', { mermaid });
  const compose = () => {
    world.chat.setCanvasChecker(async ({ args }) =>
      args.mermaid === '坏' ? { ok: false, error: '语法错误' } : { ok: true, summary: {}, warnings: [] },
    );
    return world.chat.composeCanvas({ request: '画' });
  };

  it('answers the last submission that could be drawn', async () => {
    // A good draft is replaced by a later good one, but not by the failed attempt after it. The
    // second request must carry the error of the first submission.
    server.reply(submit('坏'), submit('初稿'), submit('定稿'), submit('坏'), '完成');
    expect(await compose()).toEqual({ mermaid: '定稿' });
    expect(server.requests[1]?.text).toContain('画布没有通过渲染检查：语法错误。请修正后重新提交。');
  });

  // One case submits only what cannot be drawn, the other calls a tool that does not exist here,
  // which counts as no submission.
  it.each([
    [[submit('坏'), '不会'], '画布没有通过渲染检查：语法错误'],
    [[callTool('create_note', { mermaid: '图' }), '完成'], 'AI 没有提交画布内容'],
  ])('fails without one (%#)', async (replies, error) => {
    server.reply(...replies);
    await expect(compose()).rejects.toThrow(error);
  });
});

describe('autoAnnotate', () => {
  // Thirty characters are exactly the least that is sent to the model.
  const annotate = (chars = 30) =>
    world.chat.autoAnnotate({ content: '字'.repeat(chars), existingTags: ['Work'] });
  // Covers the leading "#", a tag the note has in other case, one of 13 characters, a repeat in
  // other case, and one more than the five that are kept.
  const tags = ['##读书', 'work', '长'.repeat(13), 'A', 'a', 'b', 'c', 'd', 'e'];

  it.each([
    [
      `好的：\n\`\`\`json\n${JSON.stringify({ title: ' 周报 ', tags })}\n\`\`\``,
      '周报',
      ['读书', 'A', 'b', 'c', 'd'],
    ],
    [JSON.stringify({ title: '题'.repeat(40), tags: '不是列表' }), '题'.repeat(30), []],
    [JSON.stringify({ title: '不超过 18 字、概括主题', tags: [] }), '', []],
    [JSON.stringify({ title: 'JSON', tags: [] }), 'JSON', []],
    [JSON.stringify({ title: '主题', tags: [] }), '主题', []],
    ['我不知道', '', []],
  ])('reads what the model suggests (%#)', async (reply, title, tags) => {
    server.reply(reply);
    expect(await annotate()).toEqual({ success: true, data: { title, tags } });
  });

  it('asks nothing for a short text, and answers a failure instead of throwing', async () => {
    // With the AI switched off, 29 characters still succeed, which shows that no request is tried
    // for them.
    await world.aiService.saveConfig({ enabled: false });
    expect(await annotate(29)).toEqual({ success: true, data: { title: '', tags: [] } });
    expect(await annotate()).toEqual({ success: false, error: 'AI功能未启用，请在设置中开启' });
  });
});
