/*
 * Holds the two documents that teach the model to draw against the engine itself: the first JSON
 * example in each has to render without a warning and show the expected words, and the primitives
 * that the manual lists have to be in the registry.
 */
import { expect, test } from 'vitest';
import manual from '../../../core/services/aichat/skills/canvas/PRIMITIVES.md?raw';
import skill from '../../../core/services/aichat/skills/canvas/SKILL.md?raw';
import { renderCanvasSpec } from './agentCanvas';
import { PRIMITIVE_REGISTRY } from './primitives/registry';

test.each([
  ['the canvas skill', skill, ['第三季度经营看板', '营业收入', '月度收入', '收入构成']],
  ['the manual', manual, ['发布流程', '评审', '通过', '周五下午不发布。']],
])('the example that %s shows to the model can be drawn', async (_, text, words) => {
  const [, example = ''] = /```json\n(.*?)```/s.exec(text) ?? [];
  const { elements, warnings } = await renderCanvasSpec({ canvas: JSON.parse(example) });
  expect(elements.map((element) => element.text)).toEqual(expect.arrayContaining(words));
  expect(warnings).toEqual([]);
});

test('the manual teaches only primitives that the engine has', () => {
  const entries =
    manual.slice(manual.indexOf('### 容器'), manual.indexOf('### 通用属性')).match(/^- `[^：]+/gm) ?? [];
  const taught = entries.flatMap((entry) => entry.match(/[a-z.]+/g) ?? []);
  // An empty list would pass the next check, so one known name has to be found first.
  expect(taught).toContain('stack.h');
  expect(taught.filter((type) => !PRIMITIVE_REGISTRY.has(type))).toEqual([]);
});
