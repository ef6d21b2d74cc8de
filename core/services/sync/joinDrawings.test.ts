import { expect, it } from 'vitest';
import { changeSameShape, joinDrawings } from './joinDrawings';

const box = { id: 'box', x: 0, width: 9, color: 'red', version: 1, boundElements: [] };
const label = { id: 'label', text: 'one\ntwo', width: 30, height: 40, version: 1 };
const draw = (...elements: object[]) => JSON.stringify({ elements, appState: { scrollX: 0 } });

it.each([
  [
    'where and how',
    { ...box, x: 5, width: 4, version: 2 },
    { ...box, color: 'blue', version: 4 },
    { ...box, x: 5, width: 4, color: 'blue', version: 5 },
    false,
  ],
  [
    'the place on one side and the size on the other',
    { ...box, x: 5 },
    { ...box, width: 4 },
    { ...box, width: 4, version: 2 },
    true,
  ],
  [
    'what is bound to it',
    { ...box, boundElements: [{ id: '1' }] },
    { ...box, boundElements: [{ id: '2' }] },
    { ...box, boundElements: [{ id: '1' }, { id: '2' }], version: 2 },
    false,
  ],
  [
    'its words, for which it grows',
    { ...label, text: 'ONE\ntwo', width: 50 },
    { ...label, text: 'one\ntwo\nthree', height: 60 },
    { ...label, text: 'ONE\ntwo\nthree', width: 50, height: 60, version: 2 },
    false,
  ],
])('joins two changes of a shape: %s', (_, earlier, later, both, isCollision) => {
  const states = { base: draw(box, label), earlier: draw(earlier), later: draw(later) };
  const { elements } = JSON.parse(joinDrawings(states));
  expect(elements).toEqual([both]);
  expect(changeSameShape(states)).toBe(isCollision);
});
