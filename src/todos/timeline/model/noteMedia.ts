import { compareLists } from '../../../../common/compareLists';
import { hideEscapedCharacters, showEscapedCharacters } from '../../../../common/markdown/escapedCharacters';
import { isDocument, mediaKind } from '../../../../common/markdown/storedFiles';
import { blankOutCode } from '../../../../common/markdown/wikiLinks';
import { protectCodeAndMath } from '../../../markdown/normalise/protectCodeAndMath';
import { replaceMarkdownBlocks } from '../../../utils/previews/markdownBlocks';
import { replaceMarkdownLinks } from '../../../utils/previews/markdownLinks';
import { stripMarkdownToPreviewText } from '../../../utils/previews/previewText';
import type { FileLink, ItemLink, Media, NoteItem } from './timelineItem';

const ITEM_LINK_PATTERN = /^app:\/\/(note|whiteboard|todo|todo-list|widget)\//i;
const LOCAL_TARGET = /^(?:file:\/\/|app:\/\/|attachments\/|audio\/)/;
const LINK_TITLE = /\s"[^"]*"$/;

export function isAudioRef(target: string): boolean {
  return target.startsWith('data:audio') || mediaKind(target) === 'audio';
}

export function isFileLinkTarget(target: string): boolean {
  return LOCAL_TARGET.test(target) && !ITEM_LINK_PATTERN.test(target);
}

/** All that a text embeds or links on this computer, each kind in the order of the text. */
export function extractMedia(markdown: string): Media & Pick<NoteItem, 'references' | 'mediaNames'> {
  const images: string[] = [];
  const audios: string[] = [];
  const files: FileLink[] = [];
  const references: ItemLink[] = [];
  const mediaNames: string[] = [];
  const read: Parameters<typeof protectCodeAndMath>[1] = (text, _findBlock, restore) => {
    const replace = (from: string, mark: '[' | '![', take: (label: string, url: string) => string) =>
      replaceLinks(from, mark, (label, url) => take(restore(label), restore(url)));
    const withoutEmbeds = replace(text, '![', (label, url) => {
      mediaNames.push(readLabel(label));
      if (isAudioRef(url)) audios.push(url);
      else if (isDocument(url)) files.push(toFileLink(label, url));
      else if (url && !url.startsWith('data:')) images.push(url);
      return ' ';
    });
    return replace(withoutEmbeds, '[', (label, url) => {
      const kind = ITEM_LINK_PATTERN.exec(url)?.[1]?.toLowerCase();
      if (kind) references.push({ label: readLabel(label), url, kind });
      else if (isFileLinkTarget(url)) files.push(toFileLink(label, url));
      return '';
    });
  };
  // A picture in code is text: showing it would load its address.
  if (mayHoldLinks(markdown)) protectCodeAndMath(markdown, read);
  return { images, audios, files, references, mediaNames };
}

/** One line of text, without the pictures and references that a bubble shows by themselves. */
export function timelinePreviewText(markdown: string): string {
  const withoutEmbeds = replaceLinks(replaceMarkdownBlocks(markdown), '![', (label, url) => {
    if (mediaKind(url) === 'audio') return '[语音]';
    return isDocument(url) ? `[附件] ${label}`.trim() : '';
  });
  const withoutLinks = replaceLinks(withoutEmbeds, '[', (label, url) => {
    if (ITEM_LINK_PATTERN.test(url)) return '';
    return isFileLinkTarget(url) ? `[附件] ${label}` : `[${label}](<${url}>)`;
  });
  return stripMarkdownToPreviewText(withoutLinks);
}

/** All the words of a todo's description, in its lines: it has no chips for its links. */
export function descriptionLines(markdown: string): string {
  const readLines = (text: string) => text.split('\n').map(stripMarkdownToPreviewText).join('\n');
  return protectCodeAndMath(markdown, readLines).trim();
}

interface Line {
  readonly line: string;
  /** It holds nothing but one embed or local link. In code, nothing is one. */
  readonly isMedia: boolean;
}

/** The text without its media lines, and these. */
export function splitMediaLines(markdown: string): {
  readonly text: string;
  readonly media: readonly string[];
} {
  const lines = readLines(markdown);
  const linesOf = (isWanted: boolean) =>
    lines.filter(({ isMedia }) => isMedia === isWanted).map(({ line }) => line);
  return { text: linesOf(false).join('\n').trim(), media: linesOf(true) };
}

/** Puts another text in the place of the one beside the media lines. Each of these stays below the words that it follows. */
export function replaceText(markdown: string, text: string): string {
  const { text: replaced, media } = splitMediaLines(markdown);
  if (media.length === 0 || replaced === '' || text.trim() === '') return joinTextAndMedia(text, media);

  const lines = readLines(markdown);
  const isWords = ({ line, isMedia }: Line) => !isMedia && line.trim() !== '';
  const first = lines.findIndex(isWords);
  const end = lines.findLastIndex(isWords) + 1;
  const words = lines.slice(first, end).filter(({ isMedia }) => !isMedia);
  const placed = placeLines(
    words.map(({ line }) => line),
    replaced.split('\n'),
    text.trim().split('\n'),
  );
  const between = lines
    .slice(first, end)
    .flatMap((line) => (line.isMedia ? line.line : (placed.shift() ?? [])));
  const around = (part: readonly Line[]) => part.map(({ line }) => line);
  return [...around(lines.slice(0, first)), ...between, ...around(lines.slice(end))].join('\n').trim();
}

/** For each old line what stands there now: itself, nothing, or one or more others. */
function placeLines(lines: readonly string[], from: readonly string[], to: readonly string[]): string[][] {
  const placed = lines.map((line) => [line]);
  for (const { start, end, newStart, newEnd } of compareLists(from, to)) {
    const added = to.slice(newStart, newEnd);
    if (start === end && start === 0) placed[0]?.unshift(...added);
    else if (start === end) placed[start - 1]?.push(...added);
    else for (let at = start; at < end; at++) placed[at] = added.splice(0, at < end - 1 ? 1 : added.length);
  }
  return placed;
}

function joinTextAndMedia(text: string, mediaLines: readonly string[]): string {
  return [text.trim(), mediaLines.join('\n')].filter(Boolean).join('\n\n');
}

function readLines(markdown: string): readonly Line[] {
  const withoutCode = blankOutCode(markdown);
  let start = 0;
  return markdown.split('\n').map((line) => {
    const end = start + line.length;
    const isMedia = isMediaLine(withoutCode.slice(start, end).trim());
    start = end + 1;
    return { line, isMedia };
  });
}

function isMediaLine(line: string): boolean {
  const isEmbed = line.startsWith('![');
  const targets: string[] = [];
  const rest = replaceLinks(line, isEmbed ? '![' : '[', (_label, url) => {
    targets.push(url);
    return '';
  });
  const [target] = targets;
  return rest === '' && targets.length === 1 && !!target && (isEmbed || LOCAL_TARGET.test(target));
}

/** The names of files hold all kinds of signs. */
function readLabel(label: string): string {
  return showEscapedCharacters(hideEscapedCharacters(label));
}

function toFileLink(label: string, url: string): FileLink {
  return { label: readLabel(label) || url.slice(url.lastIndexOf('/') + 1), url };
}

/** Most notes hold no link, and aren't read letter by letter. */
function mayHoldLinks(text: string): boolean {
  return text.includes('](');
}

const replaceLinks: typeof replaceMarkdownLinks = (text, mark, render) =>
  mayHoldLinks(text)
    ? replaceMarkdownLinks(text, mark, (label, target) =>
        render(label, target.replace(LINK_TITLE, '').trim()),
      )
    : text;
