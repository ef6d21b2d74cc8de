import { escapeTextBetweenTags } from '../escapeTextBetweenTags';
import { fieldsOf } from '../isRecord';

/** A part of a cell's text, with the opening tags of its formats. */
export interface TextRun {
  readonly text: string;
  readonly tags?: string | undefined;
}

/** Around `$…$`. */
export const FORMULA_TAG = '<span data-type="math-inline">';
const COLOR = String.raw`[\w#(),.%/ -]+`;
/** Of what a note holds there, nothing else gets into a page. */
const TAG = new RegExp(
  `<(?:strong|em|s|u|code|mark)>|${FORMULA_TAG}|<span style="color:${COLOR}">|` +
    `<mark data-color="${COLOR}" style="background-color:${COLOR}">`,
  'g',
);
const BLANK = /[\s\u200b]/;

/** Nothing for a text without formats, and for one that was changed alone: whoever doesn't know of its runs may do so. */
export function readRuns(runs: unknown, text: string): readonly TextRun[] | undefined {
  if (!Array.isArray(runs)) return undefined;
  const read = runs.map(fieldsOf).map(readRun);
  const isOfText = read.map((run) => run.text).join('') === text;
  return isOfText && read.some(({ tags }) => tags) ? read : undefined;
}

function readRun({ text, tags }: Readonly<Record<string, unknown>>): TextRun {
  const words = String(text ?? '');
  const known = String(tags ?? '').match(TAG) ?? [];
  const fitting = known.filter((tag) => tag !== FORMULA_TAG || /^\$.+\$$/s.test(words));
  return { text: words, tags: fitting.join('') || undefined };
}

/** The formats of the pieces that a text was put together from. It may have lost some of their blanks and got others. */
export function toRuns(text: string, pieces: readonly TextRun[]): readonly TextRun[] | undefined {
  if (!pieces.some(({ tags }) => tags)) return undefined;
  const signs = pieces.flatMap(({ text: words, tags = '' }) => Array.from(words, (sign) => ({ sign, tags })));
  const isBlankAt = (index: number) => BLANK.test(signs[index]?.sign ?? '');
  const runs: { text: string; tags: string }[] = [];
  let at = 0;
  for (const sign of text) {
    const isBlank = BLANK.test(sign);
    while (!isBlank && isBlankAt(at)) at += 1;
    const tags = (isBlank && !isBlankAt(at) ? undefined : signs[at++]?.tags) ?? '';
    const last = runs.at(-1);
    if (last?.tags === tags) last.text += sign;
    else runs.push({ text: sign, tags });
  }
  return runs;
}

export function runHtml({ text, tags = '' }: TextRun): string {
  const words = escapeTextBetweenTags(text);
  const latex = words.slice(1, -1).replace(/\s+/g, ' ').replaceAll('"', '&quot;');
  const opening = tags.replace(FORMULA_TAG, () => `${FORMULA_TAG.slice(0, -1)} data-latex="${latex}">`);
  const closing = Array.from(tags.matchAll(/<(\w+)/g), ([, name]) => `</${name}>`);
  return opening + words + closing.reverse().join('');
}
