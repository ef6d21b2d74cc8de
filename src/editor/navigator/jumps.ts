import { seenText } from '../../../common/markdown/acrossMarks';
import type { Place } from '../../markdown/paste/place';
import { escapeRegExp } from '../../utils/escapeRegExp';
import { toPlainLine } from '../links/previewLines';
import { showSection } from '../wikiTargets/SectionJump';
import { collapseWhitespace, textContainsSnippet } from './excerpts';
import { extractHeadings, type OutlineEntry } from './extractHeadings';
import { putCaret } from './putCaret';
import { SourceTwin } from './SourceTwin';
import { findSurface, isSource, SEARCHABLE_BLOCK_SELECTOR } from './surface';

/** How much of an anchor is looked for when the source doesn't hold it to the letter. */
const LOOSE_ANCHOR_LENGTH = 60;

/** Who has chosen it writes on there, also where source and preview stand side by side. */
export function jumpToHeading(container: HTMLElement, outline: readonly OutlineEntry[], index: number): void {
  const heading = findHeading(container, outline, index);
  if (heading) enterSection(heading);
  const surface = findSurface(container);
  const place = surface && isSource(surface) && findHeadingInSource(surface.value, outline, index);
  if (place) enterSource(surface, place);
}

/** Answers whether the note still holds the anchor. */
export function jumpToBookmark(container: HTMLElement, anchorText: string): boolean {
  const surface = findSurface(container);
  if (!surface) return false;
  if (!isSource(surface)) {
    const block = findAnchoredBlock(surface, anchorText);
    if (block) enterSection(block);
    return block !== undefined;
  }
  const place = findAnchorInSource(surface.value, anchorText);
  if (place) enterSource(surface, place);
  return place !== undefined;
}

function enterSource(surface: HTMLTextAreaElement, place: Place): void {
  const twin = new SourceTwin(surface);
  twin.show(place);
  twin.remove();
  surface.focus({ preventScroll: true });
}

/** Who has chosen it writes on there. */
function enterSection(block: Element): void {
  showSection(block);
  putCaret(block, block.childNodes.length)?.();
}

function findHeading(container: Element, outline: readonly OutlineEntry[], index: number) {
  const entry = outline[index];
  if (!entry) return undefined;
  const hasText = (heading?: Element) => heading?.textContent.trim() === entry.text;
  const earlier = outline.slice(0, index).filter(({ level }) => level === entry.level);
  const ofLevel = [...container.querySelectorAll(`h${entry.level}`)];
  const counted = ofLevel[earlier.length];
  if (hasText(counted)) return counted;
  // Headings in quotes and embedded notes are drawn but not listed, and put the count off.
  const namesake = ofLevel.filter(hasText)[earlier.filter(({ text }) => text === entry.text).length];
  return namesake ?? counted ?? [...container.querySelectorAll('h1, h2, h3, h4, h5, h6')].find(hasText);
}

/** Its end. The outline can be that of the saved text, and lag behind. */
function findHeadingInSource(
  source: string,
  outline: readonly OutlineEntry[],
  index: number,
): Place | undefined {
  const entry = outline[index];
  const isNamesake = ({ level, text }: OutlineEntry) => level === entry?.level && text === entry.text;
  const earlier = outline.slice(0, index).filter(isNamesake);
  const present = extractHeadings(source).filter(isNamesake)[earlier.length];
  if (!present) return undefined;
  const end = source.split('\n', present.lineIndex + 1).join('\n').length;
  return { start: end, end };
}

function findAnchoredBlock(surface: Element, anchorText: string): Element | undefined {
  const file = [...surface.querySelectorAll('[data-bookmark-key]')].find(
    (element) => element.getAttribute('data-bookmark-key') === anchorText,
  );
  if (file) return file;
  const blocks = [...surface.querySelectorAll(`${SEARCHABLE_BLOCK_SELECTOR}, tr`)].map((block) => ({
    block,
    text: withoutBlanks(block.textContent),
  }));
  const pick = (isWanted: (text: string) => boolean) => {
    const found = blocks.filter(({ text }) => isWanted(text));
    // Lists, quotes and tables hold their lines, where the caret goes.
    const block = found.reduce<Element | undefined>(
      (outer, { block }) => (!outer || outer.contains(block) ? block : outer),
      undefined,
    );
    return block?.querySelector('p') ?? block;
  };
  const find = (wanted: string) =>
    wanted === ''
      ? undefined
      : (pick((text) => text === wanted) ??
        pick((text) => text.includes(wanted)) ??
        pick((text) => textContainsSnippet(text, wanted)));
  // One that was set in the source has its marks.
  return find(withoutBlanks(anchorText)) ?? find(withoutBlanks(toPlainLine(anchorText)));
}

/** Nothing parts the cells of a drawn table. */
const withoutBlanks = (text: string) => collapseWhitespace(text).replaceAll(' ', '');

/** One that was set in the drawn text lacks the marks of the source. */
export function findAnchorInSource(source: string, anchorText: string): Place | undefined {
  const words = collapseWhitespace(anchorText).slice(0, LOOSE_ANCHOR_LENGTH).split(' ');
  if (words[0] === '') return undefined;
  const seen = [...source.matchAll(seenText(words.join(' '), 'g'))];
  const found =
    // A heading can be named before it.
    seen.find(({ index }) => toPlainLine(lineAround(source, index)) === anchorText) ??
    new RegExp(escapeRegExp(anchorText)).exec(source) ??
    new RegExp(words.map(escapeRegExp).join('\\s+')).exec(source) ??
    seen[0];
  return found && { start: found.index, end: found.index + found[0].length };
}

function lineAround(text: string, index: number): string {
  const end = text.indexOf('\n', index);
  return text.slice(text.lastIndexOf('\n', index - 1) + 1, end < 0 ? undefined : end);
}
