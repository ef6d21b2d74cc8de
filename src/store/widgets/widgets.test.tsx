/*
 * Follows widget actions, links in notes and requests to the assistant through to what the user
 * sees and what reaches the core. The fake core answers requests, while the notify subscription
 * plays the user: it collects toasts in notices and hands questions to answerQuestion. Before each
 * test the notices are emptied, questions get a name or a yes, and the main store returns to its
 * initial state.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import { textDigest } from '../../../common/textDigest';
import { startFakeCore } from '../../api/fakeCore';
import { type NotifyEvent, subscribeNotify } from '../../ui/notify/notify';
import { useStore } from '../useStore';
import { askAiToEditWidget, askAiToFixWidget } from './askAi';
import {
  confirmDeleteWidgetInstance,
  exportWidgetFile,
  pinInstanceToDesktop,
  renameWidgetInstance,
} from './widgetActions';
import { appendWidgetLinkToNote, widgetInstanceLabel, widgetLinkMarkdown } from './widgetLinks';

/** What the user was shown, and how they answer questions. */
const notices: string[] = [];
/**
 * The subscription reads this variable at each event, so a test can assign its own answers after
 * subscribing.
 */
let answerQuestion: (event: Exclude<NotifyEvent, { type: 'toast' }>) => void;

subscribeNotify((event) => {
  if (event.type === 'toast') notices.push(`${event.severity}: ${event.message}`);
  else answerQuestion(event);
});

beforeEach(() => {
  notices.length = 0;
  answerQuestion = (event) => (event.type === 'prompt' ? event.resolve('新名字') : event.resolve(true));
  // With true the state is replaced, not merged, so nothing a test has set survives; the initial
  // state brings the store's actions with it.
  useStore.setState(useStore.getInitialState(), true);
});

describe('a link to an instance', () => {
  it.each([
    ['习惯', '习惯', '习惯'],
    ['习惯', '', '习惯'],
    ['习惯', '早起', '习惯 · 早起'],
  ])('is named after widget "%s" and instance "%s"', (widget, instance, label) => {
    expect(widgetInstanceLabel(widget, instance)).toBe(label);
  });

  it('stays one link whatever the names hold', () => {
    // Brackets are dropped from both names: "a]b" becomes "ab" and "[c" becomes "c", and only then
    // does the link get its own pair.
    expect(widgetLinkMarkdown('a]b', { id: 'i1', name: '[c' })).toBe('[ab · c](app://widget/i1)');
  });

  // An empty note gets the link with no blank line before it. Otherwise the white space at the end
  // is cut and exactly one blank line put in its place.
  it.each([
    ['', '[w](app://widget/i1)\n'],
    ['text\n\n \n', 'text\n\n[w](app://widget/i1)\n'],
  ])('follows the text %j as it is stored by now', async (content, expected) => {
    const saved = vi.fn();
    startFakeCore({
      'note:get-by-id': (id) => ({ success: true, data: noteRecord({ id, content, title: '日记' }) }),
      'note:update': (id, changes) => {
        saved(changes);
        return { success: true, data: noteRecord({ id }) };
      },
    });
    await appendWidgetLinkToNote({ id: 1 }, 'w', { id: 'i1', name: 'w' });
    // The base and from describe the content as it was read, before its end was trimmed, so the
    // change is stated against the stored text.
    expect(saved).toHaveBeenCalledWith({
      content: expected,
      base: [textDigest(content)],
      from: { content },
    });
    expect(notices).toEqual(['success: 已插入到「日记」']);
  });

  it('fails towards its caller', async () => {
    startFakeCore({
      'note:get-by-id': (id) => ({ success: true, data: noteRecord({ id }) }),
      'note:update': () => ({ success: false, error: '磁盘已满' }),
    });
    // The save rejects before the success notice is reached, so the caller alone learns of the
    // failure.
    await expect(appendWidgetLinkToNote({ id: 1 }, 'w', { id: 'i1', name: '' })).rejects.toThrow('磁盘已满');
    expect(notices).toEqual([]);
  });
});

describe('the user hears', () => {
  it('of a card that is new on the desktop, but not of one that was there', async () => {
    startFakeCore({
      'widget:desktop-pin': (target) =>
        target === 'new'
          ? { success: true, data: { pinned: true, size: 'medium', key: 'new' } }
          : { success: true, data: { reused: true, key: 'old' } },
    });
    // The reused card comes first: its answer has no pinned key, so the one notice belongs to the
    // new card.
    await pinInstanceToDesktop('old');
    await pinInstanceToDesktop('new');
    expect(notices).toEqual(['success: 已固定到桌面']);
  });

  it('of an export, unless they called it off', async () => {
    // Each export takes one entry: null stands for the one called off, the path for a written
    // file.
    const paths = [null, '/tmp/a.zezar-widget.html'];
    startFakeCore({ 'widget:export-file': () => ({ success: true, data: paths.shift() ?? null }) });
    await exportWidgetFile({ id: 'w' });
    expect(notices).toEqual([]);
    await exportWidgetFile({ id: 'w' });
    expect(notices).toEqual(['success: 组件已导出']);
  });

  it('of every failure, in the words of the core if it has any', async () => {
    startFakeCore({ 'widget:instance-rename': () => ({ success: false, error: '' }) });
    await renameWidgetInstance({ id: 'i1', name: 'a' });
    await exportWidgetFile({ id: 'w' });
    // The empty error of the rename gives way to the action's own words. The export has no handler
    // here, so the fake core's message is shown instead of 导出失败.
    expect(notices).toEqual(['error: 重命名失败', "error: No handler registered for 'widget:export-file'"]);
  });
});

it('deletes an instance only with consent, and says which notes show it', async () => {
  const core = startFakeCore({ 'widget:instance-delete': () => ({ success: true, data: true }) });
  const instance = { id: 'i1', name: 'a', notes: [{ id: 1, syncId: 's', title: 't' }] };
  const asked: string[] = [];
  answerQuestion = (event) => {
    asked.push(event.message);
    // The question is already in the list when it is answered: a length of 1 refuses the first, 2
    // agrees to the second.
    if (event.type === 'confirm') event.resolve(asked.length > 1);
  };
  expect(await confirmDeleteWidgetInstance(instance)).toBe(false);
  expect(core.requests).toEqual([]);
  expect(await confirmDeleteWidgetInstance(instance)).toBe(true);
  expect(asked[0]).toContain('引用它的 1 篇笔记会显示可恢复。');
});

describe('the assistant', () => {
  const widget = { id: 'w', name: '习惯' };
  // Seven errors with four stack lines each exceed both limits, five errors and three lines.
  const errors = Array.from({ length: 7 }, (_, index) => ({ message: `e${index}`, stack: 'a\nb\nc\nd' }));

  it('is sent at most five errors', () => {
    askAiToFixWidget(widget, 'i1', errors);
    const { aiCommandRequest, aiCommandCenterOpen } = useStore.getState();
    expect(aiCommandCenterOpen).toBe(true);
    expect(aiCommandRequest?.autoSend).toBe(true);
    expect(aiCommandRequest?.ownText).toBe('组件运行时出错了，请修复');
    // One heading, then a message and three stack lines for each of five errors: 21 lines.
    expect(aiCommandRequest?.prompt.split('\n')).toHaveLength(1 + 5 * 4);
    // Numbering starts at 1, so the fifth error is e4.
    expect(aiCommandRequest?.prompt).toContain('5. e4\na\nb\nc');
  });

  it('opens on its own page for those without the floating panel', () => {
    useStore.getState().setAiCommandCenterEnabled(false);
    // With the panel off, the view changes instead, and the unfinished text waits there unsent.
    askAiToEditWidget(widget, 'i1');
    expect(useStore.getState()).toMatchObject({
      currentView: 'ai',
      aiCommandRequest: { prompt: '修改组件「习惯」（组件 ID：w，预览用实例 ID：i1）：', autoSend: false },
    });
  });
});
