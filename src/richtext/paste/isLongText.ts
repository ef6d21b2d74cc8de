import type { Fragment } from '@tiptap/pm/model';
import { isEmptyParagraph } from '../bridge/isEmptyParagraph';

/** In Latin letters: some twenty words, or sixty Chinese characters. */
const LONGEST_TASK = 120;

/** Several paragraphs that aren't a list of things to do. That can have a long one among short ones, and a mail a short greeting. */
export function isLongText({ content }: Fragment): boolean {
  const paragraphs = content.filter((block) => block.type.name === 'paragraph' && !isEmptyParagraph(block));
  const widths = paragraphs.map(({ textContent }) => widthOf(textContent));
  const isMostlyLong = sum(widths.filter((width) => width > LONGEST_TASK)) > sum(widths) / 2;
  return widths.length > 1 && isMostlyLong;
}

/** Chinese says as much in half as many characters. */
function widthOf(text: string): number {
  return text.length + (text.match(/[\u2e80-\uffef]/g)?.length ?? 0);
}

function sum(values: readonly number[]): number {
  return values.reduce((all, value) => all + value, 0);
}
