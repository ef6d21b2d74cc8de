/*
 * Runs whole patches through applyCanvasPatch on a small scene: a labelled rectangle and an
 * ellipse, joined by an arrow with a caption. The tests check what follows a change, what lets go
 * on removal, how texts are laid out anew and how added or rerouted arrows run. Versions tell
 * which elements were touched, since each starts at 1. The table at the end pairs refused patches
 * with their messages.
 */
import { expect, test } from 'vitest';
import type { WhiteboardElement } from '../../../../common/types/notes/whiteboard';
import { applyCanvasPatch } from './applyCanvasPatch';

/**
 * Spread first in each element, so that an element's own fields win. It has no x, which each
 * element sets itself.
 */
const FRAME = { y: 0, width: 100, height: 40, version: 1 };
/**
 * Serves both as the entry in the boundElements of the two boxes and as the id and type of the
 * arrow itself.
 */
const LINK = { id: 'link', type: 'arrow' };
const SCENE: readonly WhiteboardElement[] = [
  {
    ...FRAME,
    id: 'a',
    type: 'rectangle',
    x: 0,
    roundness: { type: 3 },
    boundElements: [{ id: 'name', type: 'text' }, LINK],
  },
  { ...FRAME, id: 'name', type: 'text', x: 10, y: 10, width: 80, height: 20, text: '甲', containerId: 'a' },
  { ...FRAME, id: 'b', type: 'ellipse', x: 300, boundElements: [LINK] },
  {
    ...FRAME,
    ...LINK,
    x: 100,
    y: 20,
    width: 200,
    height: 0,
    points: [
      [0, 0],
      [200, 0],
    ],
    startBinding: { elementId: 'a' },
    endBinding: { elementId: 'b' },
  },
  { ...FRAME, id: 'caption', type: 'text', x: 0, width: 20, height: 20, text: '是', containerId: 'link' },
];
const BOX = { id: 'new', type: 'diamond', x: 0, y: 200, width: 100, height: 40 };

/**
 * Gives a whole patch, so a test can spread it and put `remove` beside it.
 */
const change = (id: string, changes: object) => ({ updates: [{ id, changes }] });

/**
 * Keyed by id for short expectations. Elements that share an id would collapse into one here, so
 * the test for those calls applyCanvasPatch directly.
 */
function apply(patch: object) {
  return Object.fromEntries(applyCanvasPatch(SCENE, patch).elements.map((element) => [element.id, element]));
}

test('a box takes its label and the ends of its arrows along, and only they get new versions', () => {
  const written = JSON.stringify(SCENE);
  // The arrow starts at (100, 20), on the right edge of `a` at half its height. The box becomes
  // 200 wide at y 100, so that place is now (200, 120). The other end stays at (300, 20), which is
  // (100, -100) from the new start. The label takes only the shift of 100 down, not the new width.
  expect(apply(change('a', { y: 100, width: 200 }))).toMatchObject({
    a: { y: 100, version: 2 },
    name: { x: 10, y: 110, width: 80, version: 2 },
    b: { version: 1 },
    link: {
      x: 200,
      y: 120,
      points: [
        [0, 0],
        [100, -100],
      ],
      width: 100,
      height: 100,
      version: 2,
    },
  });
  expect(JSON.stringify(SCENE)).toBe(written);
});

test('a card takes the words along that lie grouped on it, but not when it goes', () => {
  const card = { ...FRAME, id: 'card', type: 'rectangle', x: 0, groupIds: ['g'] };
  const words = { ...FRAME, id: 'words', type: 'text', x: 10, y: 10, width: 50, height: 20, groupIds: ['g'] };
  // In the same group, but at x 200 and so outside the card, which ends at 100.
  const beside = { ...words, id: 'beside', x: 200 };
  const after = (patch: object) =>
    applyCanvasPatch([card, words, beside], patch).elements.map(({ id, x }) => [id, x]);
  expect(after(change('card', { x: 300 }))).toEqual([
    ['card', 300],
    ['words', 310],
    ['beside', 200],
  ]);
  // New words alone give the text no place of its own, so it still moves by 300 with the card.
  // Only an update with x or y would keep it from following.
  const updates = [change('card', { x: 300 }), change('words', { text: '新' })].flatMap(
    ({ updates }) => updates,
  );
  expect(after({ updates })).toEqual([
    ['card', 300],
    ['words', 310],
    ['beside', 200],
  ]);
  expect(after({ remove: ['card'] })).toEqual([
    ['words', 10],
    ['beside', 200],
  ]);
});

test('another type of shape has sharp corners', () => {
  // The frame stays the same, so the arrow has no reason to move and keeps its version.
  expect(apply(change('a', { type: 'diamond', strokeColor: '#F00' }))).toMatchObject({
    a: { type: 'diamond', roundness: null, strokeColor: '#F00' },
    link: { version: 1 },
  });
});

test('a longer text takes the room of the shape beneath it, and a free one all that it needs', () => {
  const text = { ...FRAME, type: 'text', y: 10, width: 32, height: 20, text: '设计' };
  const card = { ...FRAME, id: 'card', type: 'rectangle', x: 0, width: 200, height: 100 };
  const change = (changes: object, element: object) =>
    applyCanvasPatch([card, { ...text, id: 'text', ...element }], { updates: [{ id: 'text', changes }] })
      .elements[1];
  const longer = { text: '界面与交互设计' };
  // The card is 200 wide and the text keeps 12 from its side: 200 - 12 - 32 - 12 leaves 144 to
  // grow, enough for one line.
  expect(change(longer, { x: 12 })).toMatchObject({ x: 12, text: longer.text, height: 20 });
  // Centred, it grows to both sides alike: from 32 to 114 wide, so x goes from 84 to 84 - 41 = 43.
  expect(change(longer, { x: 84, textAlign: 'center' })).toMatchObject({ x: 43, text: longer.text });
  // Only 200 - 130 - 32 - 12 = 26 is left on the right, so the words must wrap at 58.
  expect(change(longer, { x: 130 })?.text).toContain('\n');
  // No shape lies beneath the text at x 300, so nothing limits its width.
  expect(change(longer, { x: 300 })).toMatchObject({ x: 300, text: longer.text });
  // A width in the patch, or a line break in the old text, fixes the width, although the card has
  // room for more.
  expect(change({ ...longer, width: 66 }, { x: 12 })?.text).toContain('\n');
  expect(change(longer, { x: 12, text: '设\n计' })?.text).toContain('\n');
});

test('a changed text on a level arrow stays in one line', () => {
  // The caption names the arrow as its container, and the arrow has a height of 0. Taken as a box,
  // it would refuse any text as too tall.
  expect(apply(change('caption', { text: '一二三四五' })).caption).toMatchObject({
    originalText: '一二三四五',
    text: '一二三四五',
    height: 20,
  });
});

test('nothing points to what was removed', () => {
  // Naming `a` twice in `remove` is no error, because the removed ids end up in a set.
  const scene = apply({ ...change('link', { opacity: 50 }), remove: ['a', 'a'] });
  expect(Object.keys(scene)).toEqual(['name', 'b', 'link', 'caption']);
  // The arrow gets one version for its opacity and another for the binding it loses, hence 3.
  expect(scene).toMatchObject({
    name: { containerId: null, version: 2 },
    link: { startBinding: null, endBinding: { elementId: 'b' }, version: 3 },
  });
  expect(apply({ remove: ['link'] }).a?.boundElements).toEqual([{ id: 'name', type: 'text' }]);
});

test('an added arrow binds an added box that is listed after it', () => {
  const arrow = { id: 'down', type: 'arrow' };
  const scene = apply({
    add: [
      { ...arrow, from: 'a', to: 'new' },
      { ...BOX, label: '新', backgroundColor: '#000' },
    ],
  });
  // The arrow is listed first but set last, after the box and its label.
  expect(Object.keys(scene).slice(SCENE.length)).toEqual(['new', 'new-label', 'down']);
  expect(scene).toMatchObject({
    a: { boundElements: [{}, LINK, arrow], version: 2 },
    new: { type: 'diamond', roundness: null, boundElements: [{ id: 'new-label', type: 'text' }, arrow] },
    'new-label': { x: 41, y: 210, containerId: 'new', strokeColor: '#ffffff' },
    down: { x: 50, y: 40, width: 0, height: 160, endBinding: { elementId: 'new', focus: 0, gap: 1 } },
  });
});

test('a rerouted arrow avoids a new box and takes its label along', () => {
  // The new box spans x 150 to 250, right between the two ends. The arrow goes over it, and the
  // caption of 20 by 20 ends up with its middle at (200, -16), on the raised stretch.
  expect(apply({ add: [{ ...BOX, x: 150, y: 0 }], reroute: ['link'] })).toMatchObject({
    link: {
      points: [
        [0, 0],
        [0, -16],
        [244, -16],
        [244, 0],
      ],
      version: 2,
    },
    caption: { x: 190, y: -26, version: 2 },
  });
});

test('elements that share an id both stay', () => {
  // The scene has 5 elements, given twice. The repeated ones are keyed by the element instead of
  // the id, so none overwrites another.
  expect(applyCanvasPatch([...SCENE, ...SCENE], change('b', { opacity: 1 })).elements).toHaveLength(10);
});

// Some rows also fix the order of the checks: a width of 0 on the arrow fails as not positive
// before its type counts, and x 100_001 fails as a number before the bindings do.
test.each([
  ['updates 和 remove 必须为数组', { remove: 'a' }],
  ['add 和 reroute 必须为数组', { add: {} }],
  ['没有可应用的修改', { updates: [] }],
  ['不能修改未知或未选中的元素：zz', { remove: ['zz'] }],
  ['元素修改重复：a', { ...change('a', {}), remove: ['a'] }],
  ['不支持修改字段：link', change('a', { link: 'https://example.org' })],
  ['无效数值：opacity', change('a', { opacity: '50' })],
  ['无效数值：x', change('link', { x: 100_001 })],
  ['尺寸必须为正数', change('link', { width: 0 })],
  ['字号必须为 12–160', change('a', { fontSize: 20 })],
  ['透明度必须为 0–100', change('a', { opacity: 101 })],
  ['线宽必须为 0–12', change('a', { strokeWidth: 13 })],
  ['颜色须为十六进制或 transparent', change('a', { strokeColor: 'rgb(0,0,0)' })],
  ['只能修改文本元素的文字', change('a', { text: '字' })],
  ['连线尺寸不能直接修改', change('link', { width: 5 })],
  ['请移动连线关联的节点，不直接移动绑定连线', change('link', { angle: 1 })],
  ['只支持矩形、菱形、椭圆之间转换', change('name', { type: 'diamond' })],
  ['只能对已有 SVG 元素修改源码', { updates: [{ id: 'a', svgSource: '<svg/>' }] }],
  ['修改后的文字超出原容器，请缩短文字或先扩大容器', change('name', { text: '一二三四五六' })],
  ['新增元素 ID 无效或重复：a', { remove: ['a'], add: [{ ...BOX, id: 'a' }] }],
  [
    '新增元素 ID 无效或重复：new-label',
    {
      add: [
        { ...BOX, label: '字' },
        { ...BOX, id: 'new-label' },
      ],
    },
  ],
  ['新增仅支持矩形、菱形、椭圆、文字或箭头', { add: [{ ...BOX, type: 'image' }] }],
  ['新增元素几何无效：height', { add: [{ ...BOX, height: 0 }] }],
  ['线宽必须为 0–12', { add: [{ ...BOX, strokeWidth: 13 }] }],
  ['新增文字无效', { add: [{ ...BOX, label: 5 }] }],
  ['新增文字超出容器，请扩大尺寸', { add: [{ ...BOX, label: '一\n二' }] }],
  ['新增文字需要 text', { add: [{ ...BOX, type: 'text', label: '字' }] }],
  ['新增箭头需要两个不同的有效节点', { add: [{ id: 'new', type: 'arrow', from: 'a', to: 'name' }] }],
  ['不能重排未知连线：name', { reroute: ['name'] }],
  ['重排连线需要有效的起止节点绑定', { remove: ['b'], reroute: ['link'] }],
  ['不能通过局部修改删除整张画布', { remove: SCENE.map(({ id }) => id) }],
])('refused with %s', (message, patch) => {
  expect(() => apply(patch)).toThrow(message);
});
