import { mediaKind } from '../../../markdown/dialect/storedFiles';
import { protectCodeAndMath } from '../../../markdown/normalise/protectCodeAndMath';
import { blankOutCode } from '../../../utils/links/wikiLinks';
import { replaceMarkdownBlocks } from '../../../utils/previews/markdownBlocks';
import { replaceMarkdownLinks } from '../../../utils/previews/markdownLinks';
import { stripMarkdownToPreviewText } from '../../../utils/previews/previewText';
import type { FileLink, ItemLink, Media } from './timelineItem';

const ITEM_LINK_PATTERN = /^app:\/\/(note|whiteboard|todo|todo-list|widget)\//i;
const LOCAL_TARGET = /^(?:file:\/\/|app:\/\/|attachments\/|audio\/)/;
const LINK_TITLE = /\s"[^"]*"$/;

export function isAudioRef(target: string): boolean {
  return target.startsWith('data:audio') || mediaKind(target) === 'audio';
}

/** A picture or a recording stays one, also among the attachments. */
export function isAttachmentRef(target: string): boolean {
  return /^(?:app:\/\/)?attachments\//.test(target) && mediaKind(target) === undefined;
}

export function isFileLinkTarget(target: string): boolean {
  return LOCAL_TARGET.test(target) && !ITEM_LINK_PATTERN.test(target);
}

/** All that a text embeds or links on this computer, each kind in the order of the text. */
export function extractMedia(markdown: string): Media & { readonly references: readonly ItemLink[] } {
  const images: string[] = [];
  const audios: string[] = [];
  const files: FileLink[] = [];
  const references: ItemLink[] = [];
  const read = (text: string) => {
    const withoutEmbeds = replaceLinks(text, '![', (label, url) => {
      if (isAudioRef(url)) audios.push(url);
      else if (isAttachmentRef(url)) files.push(toFileLink(label, url));
      else if (url && !url.startsWith('data:')) images.push(url);
      return ' ';
    });
    return replaceLinks(withoutEmbeds, '[', (label, url) => {
      const kind = ITEM_LINK_PATTERN.exec(url)?.[1]?.toLowerCase();
      if (kind) references.push({ label, url, kind });
      else if (isFileLinkTarget(url)) files.push(toFileLink(label, url));
      return '';
    });
  };
  // A picture in code is text: showing it would load its address.
  if (mayHoldLinks(markdown)) protectCodeAndMath(markdown, read);
  return { images, audios, files, references };
}

/** One line of text, without the pictures and references that a bubble shows by themselves. */
export function timelinePreviewText(markdown: string): string {
  const withoutEmbeds = replaceLinks(replaceMarkdownBlocks(markdown), '![', (label, url) => {
    if (mediaKind(url) === 'audio') return '[语音]';
    return isAttachmentRef(url) ? `[附件] ${label}`.trim() : '';
  });
  const withoutLinks = replaceLinks(withoutEmbeds, '[', (label, url) => {
    if (ITEM_LINK_PATTERN.test(url)) return '';
    return isFileLinkTarget(url) ? `[附件] ${label}` : label;
  });
  return stripMarkdownToPreviewText(withoutLinks);
}

/** Takes apart the lines that hold nothing but one embed or local link, and the rest. Code is never taken apart. */
export function splitMediaLines(markdown: string): {
  readonly text: string;
  readonly media: readonly string[];
} {
  const text: string[] = [];
  const media: string[] = [];
  const withoutCode = blankOutCode(markdown);
  let start = 0;
  for (const line of markdown.split('\n')) {
    const end = start + line.length;
    (isMediaLine(withoutCode.slice(start, end).trim()) ? media : text).push(line);
    start = end + 1;
  }
  return { text: text.join('\n').trim(), media };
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

function toFileLink(label: string, url: string): FileLink {
  return { label: label || url.slice(url.lastIndexOf('/') + 1), url };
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
