/*
 * Tests what surrounds a drawing by the assistant: the request to an open editor, the refresh
 * after saving and the description in words. A listener on the window plays the editor and answers
 * through the callbacks in the event's detail. It stays registered until `closeEditor` runs after
 * the test, so that it takes no requests of the next one.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { describeCanvasForAI, describeWhiteboardContentForAI } from './describeCanvasForAI';
import { refreshAfterCanvasSave } from './refreshAfterCanvasSave';
import {
  type GeneratedCanvas,
  requestWhiteboardAiGenerate,
  WHITEBOARD_AI_GENERATE_EVENT,
  type WhiteboardAiRequest,
} from './whiteboardAiRequests';

const CANVAS: GeneratedCanvas = { action: 'edit', elements: [], appState: {}, fileMap: {}, addedCount: 2 };

/**
 * Does nothing at first, so the cleanup also works after a test that opened no editor.
 */
let closeEditor = () => {};
afterEach(() => closeEditor());

/** Takes the requests for its note, as an open editor does. */
function openEditor(noteId: string, answer: (request: WhiteboardAiRequest) => void) {
  const take = (event: Event) => {
    if (!(event instanceof CustomEvent) || event.detail.noteId !== noteId || event.detail.handled) return;
    // Has to happen within the listener. The sender looks at this flag as soon as the dispatch
    // returns, and would resolve with null if it were set later.
    event.detail.handled = true;
    // Answers in a later turn of the event loop, which shows that the sender really waits for a
    // request once it is taken.
    setTimeout(() => answer(event.detail));
  };
  window.addEventListener(WHITEBOARD_AI_GENERATE_EVENT, take);
  closeEditor = () => window.removeEventListener(WHITEBOARD_AI_GENERATE_EVENT, take);
}

it('waits for the editor that shows the whiteboard', async () => {
  const requests: WhiteboardAiRequest[] = [];
  openEditor('7', (request) => {
    requests.push(request);
    request.resolve(CANVAS);
  });
  // The number 7 reaches the editor as the text `7`, and `Edit` as `edit`. The answer comes back
  // as the same object.
  expect(await requestWhiteboardAiGenerate({ noteId: 7, spec: { title: 'a' }, action: 'Edit' })).toBe(CANVAS);
  expect(requests).toMatchObject([{ noteId: '7', spec: { title: 'a' }, action: 'edit' }]);
  // The open editor shows note 7 and leaves this request alone, so the sender gets null instead of
  // waiting forever.
  expect(await requestWhiteboardAiGenerate({ noteId: 8 })).toBeNull();
});

it('passes on why the editor could not draw', async () => {
  openEditor('7', ({ reject }) => reject(new Error('画布已切换')));
  await expect(requestWhiteboardAiGenerate({ noteId: '7' })).rejects.toThrow('画布已切换');
});

it('turns a failed refresh into a warning', async () => {
  // Keeps the expected warning out of the test output, for one call only.
  vi.spyOn(console, 'warn').mockImplementationOnce(() => {});
  const result: { warnings?: readonly string[] } = {};
  // Having nothing to refresh is no failure, so not even an empty list of warnings is added.
  await refreshAfterCanvasSave(undefined, result);
  expect(result).toEqual({});
  await refreshAfterCanvasSave(() => Promise.reject(new Error('offline')), result);
  expect(result.warnings).toEqual(['画布已保存，但列表刷新失败，请重新打开笔记列表']);
});

it('describes a drawing in words', () => {
  // The second text sits inside a group, so it is found only by a search through all levels.
  const svgSource = '<svg xmlns="http://www.w3.org/2000/svg"><text>甲</text><g><text>乙</text></g></svg>';
  // Five elements, of which the last is deleted: that leaves four, and its text must not show up
  // among the labels.
  const elements = [
    { id: '1', type: 'text', text: ' 你好\n世界 ' },
    { id: '2', type: 'line' },
    { id: '3', type: 'image', customData: { kind: 'svg-image', svgSource } },
    { id: '4', type: 'line' },
    { id: '5', type: 'text', text: '没了', isDeleted: true },
  ];
  expect(describeCanvasForAI(elements)).toBe(
    [
      '元素总数：4',
      '元素类型：line:2，text:1，image:1',
      '图片数量：1',
      '其中 SVG 整体元素：1（不能拆分编辑，只能整体调整或修改源码）',
      '画布文字：你好 世界 | 甲 | 乙',
    ].join('\n'),
  );
  // The lines about pictures vanish when there are none, while the one about words stays and says
  // so.
  expect(describeCanvasForAI([{ id: '1', type: 'line' }])).toBe(
    '元素总数：1\n元素类型：line:1\n画布文字：无明显文本标签',
  );
  expect(describeWhiteboardContentForAI('')).toBe('当前画布为空。');
});
