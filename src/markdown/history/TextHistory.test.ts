import { expect, it } from 'vitest';
import { addText, beginHistory, renameLinks, type TextHistory, takeStep, type Way } from './TextHistory';

/** Each text with the time at which it was there. */
function write(...texts: readonly (readonly [text: string, time: number])[]): TextHistory {
  return texts.reduce((history, [text, time]) => addText(history, text, time), beginHistory(''));
}

/** The texts to which the steps lead, and the end of the way. */
function goAll(start: TextHistory, way: Way) {
  const texts: string[] = [];
  let end = start;
  for (let next = takeStep(end, way, 0); next; next = takeStep(end, way, 0)) {
    texts.push(next.text);
    end = next;
  }
  return { texts, end };
}

it('makes one step of what is typed or deleted in one go, and leads back and forth', () => {
  const history = write(
    ['a', 1000],
    ['ab', 1100],
    ['ab c', 2000],
    ['ab ', 2100], // Whoever deletes what was just typed may want it back.
    ['ab', 2200],
    ['xab', 2300],
  );
  const { texts, end } = goAll(history, 'undo');
  expect(texts).toEqual(['ab', 'ab c', 'ab', '']);
  expect(goAll(end, 'redo').texts).toEqual(['ab', 'ab c', 'ab', 'xab']);
});

it('finds the first text again after any number of steps', () => {
  let history = beginHistory('first');
  for (let step = 1; step < 1000; step++) history = addText(history, `${step}`, step * 1000);
  expect(goAll(history, 'undo').end.text).toBe('first');
});

it('lets all texts follow a new title', () => {
  const history = write(['[[Road]] a', 1000], ['[[Road]] a b', 2000], ['b', 3000]);
  const renamed = renameLinks(history, { oldTitle: 'Road', newTitle: 'Street' });
  expect(goAll(renamed, 'undo').texts).toEqual(['[[Street]] a b', '[[Street]] a', '']);
});
