/*
 * Runs whole canvases and patches through renderCanvasSpec to check how svg nodes end up as image
 * elements with files. The canvases cover sizing, ids and refusals. The patch test first renders a
 * picture and then feeds its elements back in as the existing ones.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { renderCanvasSpec } from '../agentCanvas';
import { node } from '../testCanvases';

const picture = (inside: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 300">${inside}</svg>`;
const SVG = node('svg', { source: picture('<script>alert(1)</script><rect/>') });

beforeAll(() => {
  // Without a context, measureTextWidth falls back on its estimate.
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(null);
});

test('each svg node becomes a cleaned picture of its own that fits its column', async () => {
  const { elements, files } = await renderCanvasSpec({ canvas: node('stack.v', { w: 200 }, SVG, SVG) });
  // A 400 × 300 view box narrowed to the column of 200 keeps its proportions, hence the height of
  // 150. The second picture starts 20 below the first: 100 + 150 + 20 = 270.
  const drawn = {
    type: 'image',
    width: 200,
    height: 150,
    customData: { generatedBy: 'ai', svgSource: expect.not.stringContaining('script') },
  };
  expect(elements).toMatchObject([
    { ...drawn, y: 100 },
    { ...drawn, y: 270 },
  ]);
  expect(Object.keys(files)).toEqual(elements.map(({ fileId }) => fileId));
  expect(new Set(elements.map(({ id }) => id)).size).toBe(2);
});

test.each([
  ['第 2 个 svg 节点缺少 props.source（完整的 <svg>…</svg> 源码）', ' '],
  ['第 2 个 svg 节点无法使用：SVG 语法无效', picture('<g>')],
])('refused with %s', async (message, source) => {
  // The good picture sits inside a node of another type and still counts as the first, so the bad
  // one is the second.
  const canvas = { children: [node('unknown', {}, SVG), node('svg', { source })] };
  await expect(renderCanvasSpec({ canvas })).rejects.toThrow(message);
});

test('a patch swaps the source of a picture and keeps its place', async () => {
  const { elements: existingElements } = await renderCanvasSpec({ canvas: SVG });
  const patch = { updates: [{ id: existingElements[0]?.id, svgSource: picture('<circle onclick="x()"/>') }] };
  const { elements, files } = await renderCanvasSpec({ patch }, { existingElements });
  expect(elements).toMatchObject([
    {
      x: 100,
      width: 400,
      version: 2,
      fileId: Object.keys(files)[0],
      customData: { generatedBy: 'ai-edit', svgSource: expect.stringContaining('<circle/>') },
    },
  ]);
  await expect(renderCanvasSpec({ patch }, { existingElements, allowSvg: false })).rejects.toThrow(
    '设置中已关闭 AI 绘制 SVG，不能修改 SVG 源码',
  );
});
