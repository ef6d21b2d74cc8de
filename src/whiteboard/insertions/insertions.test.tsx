/*
 * Checks the wording of note cards, the choice of an editable picture, and the drawing of SVG code
 * as a new picture or in place of an old one. The drawing tests call the function that drawSvg
 * returns with a hand-made scene, so no component is needed.
 */
import { expect, it } from 'vitest';
import { drawSvg } from './insertDiagrams';
import { noteReferenceText } from './noteReferenceText';
import { findEditableSourceImage } from './sourceImages';

const appState = { scrollX: -100, scrollY: 0, zoom: { value: 2 }, width: 800, height: 600 };
const picture = (id: string, customData: object) => ({ id, type: 'image', fileId: 'old', customData });

// A line holds 30 units. In the third case each pair takes 4, so seven pairs and one more 字 fill
// the line, and the emoji moves on whole.
it.each([
  [{ title: 'a'.repeat(31), content: '**b**' }, `${'a'.repeat(30)}\na\n\nb`],
  [{ title: 'a'.repeat(61) }, `${'a'.repeat(30)}\n${'a'.repeat(30)}…\n\n`],
  [{ content: '字😀'.repeat(8) }, `未命名笔记\n\n${'字😀'.repeat(7)}字\n😀`],
  [{ title: 'a', content: '---\ntag: 日记\n---\nb' }, 'a\n\nb'],
  [{ title: 'a', deleted_at: '2026-01-01' }, '原笔记已删除或尚未同步'],
  [undefined, '原笔记已删除或尚未同步'],
])('labels the card of %j', (note, text) => {
  expect(noteReferenceText(note)).toBe(text);
});

// A second selected element rules out the first, even if that one could be edited.
it.each([
  [{ svg: true }, { kind: 'svg', id: 'svg', source: '<svg/>' }],
  [{ empty: true }, undefined],
  [{ svg: true, empty: true }, undefined],
])('offers the source of the selection %j', (selectedElementIds, found) => {
  const elements = [
    picture('svg', { kind: 'svg-image', svgSource: '<svg/>' }),
    picture('empty', { kind: 'mermaid-image', mermaidSource: '' }),
  ];
  expect(findEditableSourceImage(elements, { selectedElementIds })).toEqual(found);
});

// The middle lies at x = 800 / 2 / 2 + 100 = 300 and y = 600 / 2 / 2 = 150. Less half the picture,
// that gives 100 and 50.
it('puts a new picture in the middle of the view', () => {
  const { elements } = drawSvg('<svg viewBox="0 0 400 200"/>')({ elements: [], appState, files: {} });
  expect(elements).toMatchObject([{ x: 100, y: 50, width: 400, height: 200 }]);
});

it('replaces a picture in its place, and leaves the old one to its copy', () => {
  const shape = { x: 5, y: 6, width: 70, height: 80, angle: 1, index: 'a1' };
  const old = { ...picture('a', { kind: 'svg-image', generatedBy: 'ai' }), ...shape, version: 7 };
  const file = { id: 'old', mimeType: 'image/svg+xml', dataURL: 'data:,', created: 1 };
  const shown = { elements: [old, { ...old, id: 'copy' }], appState, files: { old: file } };

  // The new proportions of 900 to 10 must not show in the element, which keeps its 70 by 80.
  const { elements, files } = drawSvg('<svg viewBox="0 0 900 10"/>', 'a')(shown);
  expect(elements).toMatchObject([
    { id: 'a', ...shape, version: 8, customData: { generatedBy: 'ai' } },
    { id: 'copy' },
  ]);
  expect(Object.keys(files)).toEqual(['old', elements[0]?.fileId]);
});
