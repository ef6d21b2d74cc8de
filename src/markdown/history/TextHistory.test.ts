import { expect, it } from 'vitest';
import { TextHistory, type Way } from './TextHistory';

/** Each text with the time at which it was there. */
function write(...texts: readonly (readonly [text: string, time: number])[]): TextHistory {
  const history = new TextHistory('');
  for (const [text, time] of texts) history.add(text, time);
  return history;
}

function goAll(history: TextHistory, way: Way): string[] {
  const texts: string[] = [];
  for (let text = history.go(way, 0); text !== undefined; text = history.go(way, 0)) texts.push(text);
  return texts;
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
  expect(goAll(history, 'undo')).toEqual(['ab', 'ab c', 'ab', '']);
  expect(goAll(history, 'redo')).toEqual(['ab', 'ab c', 'ab', 'xab']);
});

it('finds the first text again after any number of steps', () => {
  const history = new TextHistory('first');
  for (let step = 1; step < 1000; step++) history.add(`${step}`, step * 1000);
  expect(goAll(history, 'undo').at(-1)).toBe('first');
});

it('knows a step that an editor has taken itself, and takes any other text for a new one', () => {
  const history = write(['one', 1000], ['one two', 2000], ['one two three', 3000]);
  history.goTo('one', 4000);
  expect([history.look('undo'), history.look('redo')]).toEqual(['', 'one two']);
  history.goTo('one two three', 5000);
  expect(history.look('undo')).toBe('one two');
  history.goTo('other', 6000);
  expect([history.look('undo'), history.look('redo')]).toEqual(['one two three', undefined]);
});

it('lets all texts follow a new title', () => {
  const history = write(['[[Road]] a', 1000], ['[[Road]] a b', 2000], ['b', 3000]);
  history.rewrite((text) => text.replaceAll('[[Road]]', '[[Street]]'));
  expect(goAll(history, 'undo')).toEqual(['[[Street]] a b', '[[Street]] a', '']);
});
