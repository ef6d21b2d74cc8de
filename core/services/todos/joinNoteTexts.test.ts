import { expect, it } from 'vitest';
import { joinNoteTexts } from './joinNoteTexts';

const task = (name: string, mark = ' ') => `- [${mark}] [${name}](app://todo/t)`;

it.each([
  [[task('milk')], [task('soy milk', 'x')], [task('goat milk')], [task('soy milk / goat milk', 'x')]],
  // The words of a line were taken out, perhaps for others.
  [[task('milk')], [task('soy milk')], [task('待办')], [task('soy milk')]],
  // A line that was copied, and became another task.
  [
    [task('milk')],
    [task('milk', 'x'), 'one'],
    [task('milk'), task('butter')],
    [task('milk', 'x'), 'one', task('butter')],
  ],
])('joins two changes of %j: %j and %j', (base, earlier, later, joined) => {
  const toText = (lines: readonly string[]) => lines.join('\n');
  const text = joinNoteTexts({ base: toText(base), earlier: toText(earlier), later: toText(later) });
  expect(text.split(/\n+/).sort()).toEqual([...joined].sort());
});
