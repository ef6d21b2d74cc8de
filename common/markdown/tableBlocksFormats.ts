import { escapeTextBetweenTags } from '../escapeTextBetweenTags';
import { fieldsOf } from '../isRecord';

/** A part of a cell's text, with the opening tags of its formats. */
export interface TextRun {
  readonly text: string;
  readonly tags?: string | undefined;
  /** The link that the words are, or the picture in their place. It is Markdown: so it is found by all that look for what a note names. */
  readonly link?: string | undefined;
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
const TARGET = String.raw`\((?:<([^<>\n]*)>|((?:\\.|[^\s\\<])*))(?: "((?:\\.|[^"\\])*)")?\)`;
const PICTURE = new RegExp(String.raw`^!\[((?:\\.|[^\\\]])*)\]${TARGET}$`);
/** Around words or a picture. */
const LINK = new RegExp(String.raw`^\[(.*)\]${TARGET}$`);
const STORED_FILE = /^(?:images|audio|attachments)\//i;

/** Nothing for a text without formats, and for one that was changed alone: whoever doesn't know of its runs may do so. */
export function readRuns(runs: unknown, text: string): readonly TextRun[] | undefined {
  if (!Array.isArray(runs)) return undefined;
  const read = runs.map(fieldsOf).map(readRun);
  const isOfText = read.map((run) => run.text).join('') === text;
  return isOfText && read.some(hasLook) ? read : undefined;
}

function hasLook({ tags, link }: TextRun): boolean {
  return Boolean(tags || link);
}

function readRun({ text, tags, link }: Readonly<Record<string, unknown>>): TextRun {
  const words = String(text ?? '');
  const known = String(tags ?? '').match(TAG) ?? [];
  const fitting = known.filter((tag) => tag !== FORMULA_TAG || /^\$.+\$$/s.test(words));
  return { text: words, tags: fitting.join('') || undefined, ...(typeof link === 'string' && { link }) };
}

/** The formats of the pieces that a text was put together from. It may have lost some of their blanks and got others. */
export function toRuns(text: string, pieces: readonly TextRun[]): readonly TextRun[] | undefined {
  if (!pieces.some(hasLook)) return undefined;
  const signs = pieces.flatMap((piece) => Array.from(piece.text, (sign) => ({ sign, piece })));
  const isBlankAt = (index: number) => BLANK.test(signs[index]?.sign ?? '');
  const runs: { text: string; tags: string; link?: string }[] = [];
  let at = 0;
  for (const sign of text) {
    const isBlank = BLANK.test(sign);
    while (!isBlank && isBlankAt(at)) at += 1;
    const { tags = '', link } = (isBlank && !isBlankAt(at) ? undefined : signs[at++]?.piece) ?? {};
    const last = runs.at(-1);
    if (last?.tags === tags && last.link === link) last.text += sign;
    else runs.push({ text: sign, tags, ...(link && { link }) });
  }
  return runs;
}

export function runHtml({ text, tags = '', link = '' }: TextRun): string {
  const words = escapeTextBetweenTags(text);
  const latex = words.slice(1, -1).replace(/\s+/g, ' ').replaceAll('"', '&quot;');
  const opening = tags.replace(FORMULA_TAG, () => `${FORMULA_TAG.slice(0, -1)} data-latex="${latex}">`);
  const closing = Array.from(tags.matchAll(/<(\w+)/g), ([, name]) => `</${name}>`);
  return linkHtml(link, opening + words + closing.reverse().join(''));
}

function linkHtml(link: string, words: string): string {
  const picture = PICTURE.exec(link);
  if (picture) return `<img ${writeTarget('src', picture)} alt="${toAttribute(picture[1] ?? '')}">`;
  const around = LINK.exec(link);
  if (!around) return words;
  const label = around[1] ?? '';
  return `<a ${writeTarget('href', around)}>${PICTURE.test(label) ? linkHtml(label, words) : words}</a>`;
}

function writeTarget(name: string, [, , enclosed, bare = '', title]: RegExpExecArray): string {
  const address = toAttribute(enclosed ?? bare).replace(STORED_FILE, 'app://$&');
  return `${name}="${address}"${title ? ` title="${toAttribute(title)}"` : ''}`;
}

/** Entities mean the same in Markdown and in HTML. */
function toAttribute(markdown: string): string {
  return markdown
    .replace(/\\([!-/:-@[-`{-~])/g, '$1')
    .replaceAll('"', '&quot;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;');
}
