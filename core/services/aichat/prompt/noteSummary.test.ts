/*
 * Checks the summary of the current note: short ones come whole with their local pictures, long
 * ones as head, tail and outline, and huge ones cut.
 */
import { expect, test } from 'vitest';
import { buildCurrentNoteSummary } from './noteSummary';

const summarize = (content: string) => buildCurrentNoteSummary({ id: 1, content });
/**
 * Each line is 200 characters wide, so 50 of them with their breaks make 10,049 and already come
 * as a preview.
 */
const lines = (count: number) => Array.from({ length: count }, (_, index) => `${index + 1}`.padEnd(200, '.'));

test('a short note comes whole, with each local picture once', () => {
  const content =
    '![x](app://images/a.PNG) ![y](images/a.PNG)\n![](images/b.png "t") ![](https://x/images/c.png)';
  expect(summarize(content)).toEqual({
    id: 1,
    title: '未命名',
    note_type: 'markdown',
    total_lines: 2,
    total_chars: content.length,
    content,
    images: ['images/a.PNG'],
  });
});

// With 70 lines the tail is 10 and not 30, because the head has taken the first 60.
test.each([
  [50, 50, 0],
  [70, 60, 10],
  [200, 60, 30],
])('of %i lines, the head has %i and the tail %i that the head lacks', (count, head, tail) => {
  const all = lines(count);
  expect(summarize(all.join('\n'))).toMatchObject({
    preview_head_lines: head,
    preview_tail_lines: tail,
    preview_head: all.slice(0, head).join('\n'),
    preview_tail: all.slice(count - tail).join('\n'),
  });
});

test('the outline has the headings with their lines', () => {
  // Not headings: "#tag" without a blank, "#" without text, and seven signs.
  expect(summarize(['#tag', '## Two \r', '#  ', '####### seven', ...lines(50)].join('\n'))).toMatchObject({
    outline: [{ line: 2, level: 2, text: 'Two' }],
  });
});

test('neither huge lines nor a huge scene reach the model whole', () => {
  const huge = 'x'.repeat(1_000_000);
  const cut = `${'x'.repeat(24_000)}…`;
  // This makes 61 lines. The head of 60 begins with one huge line and the tail is the other.
  expect(summarize(huge + '\n'.repeat(60) + huge)).toMatchObject({ preview_head: cut, preview_tail: cut });
  expect(buildCurrentNoteSummary({ id: 1, note_type: 'whiteboard', content: huge })).toMatchObject({
    content: cut,
  });
});
