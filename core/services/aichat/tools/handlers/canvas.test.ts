/*
 * Checks how a whiteboard is read for the model: which elements and fields remain, how the extent
 * is measured, what happens to large or damaged boards, and which note is taken. The notes are
 * stored through the DAO and read through the tool call.
 */
import { expect, test } from 'vitest';
import { useToolServices } from '../testTools';

const { call, noteDAO } = useToolServices();
/**
 * Stores the text unchanged, so that damaged content can be tried as well.
 */
const read = (content: string) =>
  call('read_whiteboard', { note_id: noteDAO.create({ note_type: 'whiteboard', content }).id });

test('lists what can be seen, with only what a patch needs', async () => {
  const elements = [
    {
      id: 't',
      type: 'text',
      x: -1.5,
      y: 2.5,
      width: 10,
      height: 5,
      text: '字'.repeat(500),
      fontSize: 16,
      strokeColor: '#111',
      backgroundColor: 'transparent',
      containerId: 'b',
      seed: 5,
    },
    {
      id: 'a',
      type: 'arrow',
      x: 20,
      y: 0,
      startBinding: { elementId: 'b' },
      endBinding: null,
      containerId: null,
    },
    { id: 'i', type: 'image', x: 0, y: 0, customData: { kind: 'svg-image' } },
    { id: 'gone', x: 9000, isDeleted: true },
    null,
  ];
  // Halves round upwards, so -1.5 becomes -1 and 2.5 becomes 3. The right edge is the arrow at 20,
  // as the text ends at 8.5; the bottom is 2.5 + 5 = 7.5, rounded to 8. The deleted element at
  // 9000 and the null count for nothing, and null bindings and the transparent fill leave no key.
  expect(await read(JSON.stringify({ elements }))).toEqual({
    note_id: expect.any(Number),
    title: '',
    element_count: 3,
    bounds: { x: -1, y: 0, right: 20, bottom: 8 },
    elements: [
      {
        id: 't',
        type: 'text',
        x: -1,
        y: 3,
        w: 10,
        h: 5,
        text: '字'.repeat(300),
        fontSize: 16,
        stroke: '#111',
        containerId: 'b',
      },
      { id: 'a', type: 'arrow', x: 20, y: 0, from: 'b' },
      { id: 'i', type: 'image', x: 0, y: 0, svg: true },
    ],
  });
});

test('of a large board it lists the first elements and says so', async () => {
  // One element more than the limit: the count still gives all 401.
  const answer = await read(JSON.stringify({ elements: Array(401).fill({ x: 0, y: 0 }) }));
  expect(answer).toMatchObject({ element_count: 401, truncated: '只列出前 400 个元素' });
  expect(answer).toHaveProperty('elements.length', 400);
});

// Broken JSON, JSON without a scene, and elements that are no list: taken as empty, such a board
// could be overwritten in good faith.
test.each(['{', 'null', '{"elements":{}}'])('%s is not taken for an empty board', async (content) => {
  expect(await read(content)).toEqual({ error: '画布数据无法解析' });
});

test('without an id it reads the open note, and never in the place of a missing one', async () => {
  const board = noteDAO.create({ note_type: 'whiteboard' });
  const open = { getCurrentNote: async () => board };
  // An empty id counts as none, so the open board is read. Having no elements, it has no bounds
  // either.
  expect(await call('read_whiteboard', { note_id: '' }, open)).toMatchObject({
    note_id: board.id,
    bounds: null,
    elements: [],
  });
  // A board is open here too, but a wrong id must not lead to the model changing that one.
  expect(await call('read_whiteboard', { note_id: 999 }, open)).toEqual({ error: '笔记 999 不存在' });
  expect(await call('read_whiteboard')).toEqual({ error: '当前没有打开的画布，请传 note_id' });
  const { id } = noteDAO.create({});
  expect(await call('read_whiteboard', { note_id: id })).toEqual({ error: `笔记 ${id} 不是画布` });
});
