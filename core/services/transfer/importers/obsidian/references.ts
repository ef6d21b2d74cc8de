import { extensionOf, stemOf } from '../../../../utils/files/filePaths';
import { bareTarget } from '../../../../utils/linkTarget';
import { readPlace } from '../../../externalFiles/localImages';
import { LABEL, LINK_TITLE, toMarkdownLink } from '../../wikiLinks';

/** A link to a file or its picture, with the path that it names. */
export interface FileLink {
  readonly type: 'wiki' | 'markdown';
  readonly place: string;
}

interface ImageReference extends FileLink {
  /** As it stands in the note. */
  readonly original: string;
  readonly alt: string;
  readonly title?: string;
}

// None holds a "[": one that is never closed would take in all the text up to the next link.
/** Target, section and name. In a table the bar before the name is escaped. */
export const WIKI_LINK = /(?<!!)\[\[([^[\]|#\\]+)(#[^[\]|\\]+)?(?:\\?\|([^[\]]+))?\]\]/g;
/** What stands in the place of a picture's name can say how large it is. */
export const SIZE = /^\d+(?:x\d+)?$/;
const EMBED = /!\[\[([^[\]]+)\]\]/g;
/** Its target stands in the first group when it is in angle brackets, else in the second. Its title is the third. */
export const DESTINATION = String.raw`\(\s*(?:<([^<>]*)>|(${bareTarget()}))(\s+${LINK_TITLE})?\s*\)`;
const MARKDOWN_IMAGE = new RegExp(String.raw`(?<!\\)!\[(${LABEL})\]${DESTINATION}`, 'g');

export function convertWikiLinks(text: string): string {
  return text.replace(WIKI_LINK, (_link, target: string, section = '', label = target) =>
    toMarkdownLink(label, target + section),
  );
}

/** First the embeds, then the Markdown images. */
export function extractImageReferences(text: string, imageExtensions: readonly string[]): ImageReference[] {
  const embeds = [...text.matchAll(EMBED)].map(([original, inner = '']): ImageReference => {
    const place = inner.replace(/(?:\\?\||#).*/s, '').trim();
    const [, name = ''] = inner.split(/\\?\|/);
    return { type: 'wiki', original, place, alt: name && !SIZE.test(name) ? name : stemOf(place) };
  });
  const images = [...text.matchAll(MARKDOWN_IMAGE)].flatMap(
    ([original, alt = '', inBrackets, bare, title]) => {
      const place = readPlace(inBrackets ?? bare ?? '');
      return place === null ? [] : { type: 'markdown' as const, original, place, alt, title };
    },
  );
  return [...embeds, ...images].filter(({ place }) => imageExtensions.includes(extensionOf(place)));
}

/** `replacements` holds the new text of a reference by its old one. */
export function replaceImageReferences(text: string, replacements: ReadonlyMap<string, string>): string {
  const replace = (original: string) => replacements.get(original) ?? original;
  return text.replace(MARKDOWN_IMAGE, replace).replace(EMBED, replace);
}
