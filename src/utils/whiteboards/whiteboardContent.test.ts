/*
 * Pins down the stored form of a whiteboard: what an empty one contains, which parts of the view
 * are kept, and which content is refused. Parsing and serialising are tested together where
 * pictures change their key.
 */
import { expect, it } from 'vitest';
import { normalizeCanvasAction } from './canvasActions';
import { parseWhiteboardContent, serializeWhiteboardContent } from './whiteboardContent';

const EMPTY_VIEW = {
  gridModeEnabled: false,
  viewBackgroundColor: '#ffffff',
  currentItemFontFamily: 1,
  gridSize: null,
};

it('starts without content from an empty scene', () => {
  expect(parseWhiteboardContent('')).toEqual({
    type: 'excalidraw',
    version: 2,
    source: 'Zezar-local',
    elements: [],
    appState: EMPTY_VIEW,
    fileMap: {},
  });
});

it('stores the part of the view that belongs to the drawing', () => {
  const elements = [{ id: 'a', type: 'line' }];
  // Zero is a valid grid size and scroll position and is kept. The empty background and the font 0
  // give way to the defaults, and `cursorButton` is dropped.
  const appState = {
    gridSize: 0,
    scrollX: 0,
    viewBackgroundColor: '',
    currentItemFontFamily: 0,
    cursorButton: 'up',
  };
  // Compared as text, so the order of the keys counts as well.
  expect(serializeWhiteboardContent({ elements, appState })).toBe(
    '{"type":"excalidraw","version":2,"source":"Zezar-local","elements":[{"id":"a","type":"line"}],' +
      '"appState":{"gridModeEnabled":false,"scrollX":0,"viewBackgroundColor":"#ffffff",' +
      '"currentItemFontFamily":1,"gridSize":0},"fileMap":{}}',
  );
});

it('takes the pictures of a scene in the form of the drawing component', () => {
  // The drawing component calls its pictures `files`. Parsing offers them as `fileMap` and keeps
  // the unknown key `theirs`, and what is stored then has `fileMap` alone.
  const files = { f: { id: 'f', mimeType: 'image/png', dataURL: 'data:', created: 1 } };
  const scene = parseWhiteboardContent(JSON.stringify({ elements: [], files, theirs: 1 }));
  expect(scene).toMatchObject({ fileMap: files, theirs: 1 });
  const stored: unknown = JSON.parse(serializeWhiteboardContent(scene));
  expect(stored).toMatchObject({ fileMap: files });
  expect(stored).not.toHaveProperty('files');
});

// All four are valid JSON but no scene, so they get the module's own message. Broken JSON, in the
// next test, keeps the parser's `SyntaxError`.
it.each(['{"elements":{}}', '[]', 'null', '5'])('refuses %s', (content) => {
  expect(() => parseWhiteboardContent(content)).toThrow('画布数据格式错误');
});

it('passes on what is wrong with the JSON', () => {
  expect(() => parseWhiteboardContent('{')).toThrow(SyntaxError);
});

it('knows three ways to write a canvas', () => {
  // Case and surrounding spaces don't matter, and `draw` ends up as `append`. The second argument
  // is used when no action is given.
  expect(normalizeCanvasAction(' REPLACE ')).toBe('replace');
  expect(normalizeCanvasAction('draw')).toBe('append');
  expect(normalizeCanvasAction(undefined, 'edit')).toBe('edit');
});
