import { expect, it } from 'vitest';
import { normalizeSceneElements } from './normalizeSceneElements';
import { keepLaterElements, takeSnapshot } from './sceneChanges';
import { findUnstoredFiles, readScene, replaceView, writeScene } from './storedScene';

const shape = { id: 'shape', type: 'rectangle', x: 0, y: 0, width: 100, height: 100 };
const text = {
  id: 'text',
  type: 'text',
  x: 10,
  y: 10,
  width: 20,
  height: 20,
  strokeColor: '#ffffff',
  fontFamily: 1,
};

it.each([
  ['neat', { roughness: 0, roundness: null, strokeStyle: 'dashed' }, 2],
  ['sketchy', { roughness: 2, roundness: { type: 2 }, strokeStyle: 'dashed' }, 1],
] as const)('shows lines and texts in the %s style', (style, look, fontFamily) => {
  const line = {
    id: 'line',
    type: 'line',
    version: 3,
    roughness: 2,
    roundness: { type: 2 },
    strokeStyle: 'dashed',
  };
  expect(normalizeSceneElements([line, text], style)).toMatchObject([
    { ...look, version: 3 },
    { fontFamily },
  ]);
});

it.each([
  ['linear-gradient(#ABC, #000)', '#aabbcc', '#172033'],
  ['#aabbcc', '#aabbcc', '#ffffff'],
])('keeps a text readable on %s', (given, backgroundColor, strokeColor) => {
  const elements = [{ ...shape, backgroundColor: given }, { ...shape, backgroundColor: 'transparent' }, text];
  expect(normalizeSceneElements(elements, 'sketchy')).toMatchObject([
    { backgroundColor },
    {},
    { strokeColor },
  ]);
});

it.each(['{', 'null', '[]', '{"elements":"a"}'])('takes %s for damaged', (content) => {
  expect(() => readScene(content)).toThrow();
});

it('reads a scene without elements as an empty one', () => {
  expect(readScene('{"appState":{"scrollX":3}}')).toMatchObject({ elements: [], appState: { scrollX: 3 } });
});

it('sends only pictures that are on the board and have no file, and names only those on the board', () => {
  const image = (id: string) => ({ id, mimeType: 'image/png', dataURL: `data:,${id}`, created: 1 });
  const ref = { fileName: 'a.png', mimeType: 'image/png', created: 1 };
  const ids = ['stored', 'inline', 'new', 'deleted'];
  const drawing = {
    elements: ids.map((id) => ({ id, type: 'image', fileId: id, isDeleted: id === 'deleted' })),
    appState: {},
    files: Object.fromEntries(ids.map((id) => [id, image(id)])),
  };
  expect(Object.keys(findUnstoredFiles(drawing, { stored: ref, inline: image('inline') }))).toEqual([
    'inline',
    'new',
  ]);
  expect(readScene(writeScene(drawing, { stored: ref, deleted: ref })).fileMap).toEqual({ stored: ref });
});

it('changes nothing but the view, and gives an empty note a whole scene', () => {
  const stored = '{"source":"Zezar-import","elements":[{"id":"a"}],"appState":{},"files":{"a":1}}';
  expect(replaceView(stored, { scrollX: 3 }).replace(/"appState":\{.*?\}/, '"appState":{}')).toBe(stored);
  expect(JSON.parse(replaceView('', { scrollX: 3 }))).toMatchObject({
    elements: [],
    fileMap: {},
    appState: { scrollX: 3 },
  });
});

it('keeps what the user does to a drawing while another one is made from it', () => {
  const draw = (ids: string, by: string, version = 1) =>
    [...ids].map((id) => ({ id, type: 'rectangle', by, version, versionNonce: version }));
  const elements = draw('abcde', 'before');
  const before = takeSnapshot({ elements, appState: {}, files: {} });
  const made = [...draw('abc', 'assistant', 2), ...draw('x', 'assistant')];
  // The user has changed b and d, erased c and added y. Both a and e are as they were.
  const now = [...draw('ae', 'before'), ...draw('bd', 'user', 3), ...draw('y', 'user')];
  const kept = keepLaterElements(made, before, now).map(({ id, by }) => `${id}: ${by}`);
  expect(kept).toEqual(['a: assistant', 'b: user', 'x: assistant', 'd: user', 'y: user']);
});
