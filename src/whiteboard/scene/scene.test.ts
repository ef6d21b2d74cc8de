/*
 * Tests how stored drawings are read, written and given another view, and how a drawing made from
 * an earlier one is merged with what changed since. The inputs are small literals that hold little
 * more than the fields each case depends on.
 */
import { expect, it } from 'vitest';
import { loadDrawing } from './loadDrawing';
import { keepLaterElements, takeSnapshot } from './sceneChanges';
import { findUnstoredFiles, readScene, replaceView, writeScene } from './storedScene';

it('shows lines, shapes and texts as they were drawn, whatever style is chosen', async () => {
  const elements = [
    { id: 'arrow', type: 'arrow', roughness: 2, roundness: { type: 2 }, strokeStyle: 'dashed' },
    { id: 'words', type: 'text', roughness: 1, fontFamily: 5 },
  ];
  const drawing = await loadDrawing(readScene(JSON.stringify({ elements })));
  expect(drawing.elements).toEqual(elements);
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
  // One id for each case: stored has a file reference, inline is known only by its data, new isn't
  // known at all, and deleted belongs to an erased element alone.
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
  // The new appState is emptied again before the comparison, so the rest has to match letter for
  // letter, with the order of its keys. The pattern stops at the first closing brace, so it fits
  // only an appState without nested objects.
  expect(replaceView(stored, { scrollX: 3 }).replace(/"appState":\{.*?\}/, '"appState":{}')).toBe(stored);
  expect(JSON.parse(replaceView('', { scrollX: 3 }))).toMatchObject({
    elements: [],
    fileMap: {},
    appState: { scrollX: 3 },
  });
});

it('keeps what the user does to a drawing while another one is made from it', () => {
  // Makes one element for each letter. The nonce follows the version, so another version number is
  // enough to count as a change.
  const draw = (ids: string, by: string, version = 1) =>
    [...ids].map((id) => ({ id, type: 'rectangle', by, version, versionNonce: version }));
  const elements = draw('abcde', 'before');
  const before = takeSnapshot({ elements, appState: {}, files: {} });
  const made = [...draw('abc', 'assistant', 2), ...draw('x', 'assistant')];
  // The user has changed b and d, erased c and added y. Both a and e are as they were.
  const now = [...draw('ae', 'before'), ...draw('bd', 'user', 3), ...draw('y', 'user')];
  const kept = keepLaterElements(made, before, now).map(({ id, by }) => `${id}: ${by}`);
  // Unchanged since the snapshot, a comes from the made drawing; b has version 3 against 1, so the
  // user's wins; c was erased and stays away. Then x is new, d was left out of the made drawing
  // but changed later, and y was added. Left out and unchanged, e goes.
  expect(kept).toEqual(['a: assistant', 'b: user', 'x: assistant', 'd: user', 'y: user']);
});
