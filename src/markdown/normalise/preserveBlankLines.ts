import type { FindBlock } from '../../../common/markdown/HiddenPieces';
import { measureIndent, ZERO_WIDTH_SPACE } from './blanks';
import { ListFollower } from './ListFollower';

/**
 * Markdown shows any number of blank lines as one. Each further one becomes a paragraph with nothing but a mark in it. In a
 * list the mark is indented like the text that follows; at the margin it would end the list, and turn that text into code.
 */
export function preserveBlankLines(text: string, findBlock: FindBlock = () => undefined): string {
  const lines = text.split('\n');
  const written: string[] = [];
  const list = new ListFollower();
  for (let at = 0; at < lines.length; ) {
    const line = lines[at] ?? '';
    if (line !== '') {
      written.push(line);
      list.follow(findBlock(line)?.text ?? line);
      at += 1;
      continue;
    }
    const start = at;
    while (lines[at] === '') at += 1;
    const next = lines[at];
    const indent = Math.min(list.indent, measureIndent(findBlock(next ?? '')?.text ?? next ?? ''));
    writeBlankLines(written, at - start, next !== undefined, ' '.repeat(indent) + ZERO_WIDTH_SPACE);
  }
  return written.join('\n');
}

function writeBlankLines(written: string[], count: number, hasTextBehind: boolean, mark: string): void {
  const hasTextBefore = Boolean(written.at(-1));
  const pair = hasTextBefore && !hasTextBehind ? ['', mark] : [mark, ''];
  let pairs = count;
  if (hasTextBefore && hasTextBehind) {
    written.push('');
    pairs -= 1;
  }
  for (; pairs > 0; pairs--) written.push(...pair);
}
