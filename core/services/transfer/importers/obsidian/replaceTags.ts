import { toDestination } from '../../../htmlToMarkdown/destination';
import { changeOutsideCode } from '../../outsideCode';

const ATTRIBUTES = `[^<>"']*(?:(?:"[^"<]*"|'[^'<]*')[^<>"']*)*`;
const PICTURE = String.raw`<img\b${ATTRIBUTES}>`;
/** They give a text its place, its look or a name for links, and are left out. */
const FRAMED = new RegExp(
  String.raw`<(p|div|center|figure)\b${ATTRIBUTES}>\s*((?:${PICTURE}\s*)+)</\1>|</?font\b${ATTRIBUTES}>|<a\s+(?:name|id)=${ATTRIBUTES}></a>\n?`,
  'gi',
);
/** Offered in other sizes and colours. */
const VARIED = new RegExp(
  String.raw`<picture\b${ATTRIBUTES}>\s*(?:<source\b${ATTRIBUTES}>\s*)*(${PICTURE})\s*</picture>`,
  'gi',
);
const LINKED = new RegExp(String.raw`(<a\b${ATTRIBUTES}>)\s*((?:${PICTURE}\s*)+)</a>`, 'gi');
const ANY = /<(?:img|font|a\s+(?:name|id))\b/i;

/** Other editors write HTML for pictures whose size was changed and for text in colour. A note would show the tags. */
export async function replaceTags(text: string): Promise<string> {
  if (!ANY.test(text)) return text;
  return changeOutsideCode(text, (visible) =>
    visible
      .replace(VARIED, '$1')
      .replace(FRAMED, (_tag, _name, pictures = '') => pictures.trim())
      .replace(LINKED, (found, link: string, pictures: string) => {
        const address = readAttribute(link, 'href').trim();
        return address ? `[${pictures.trim()}](${toDestination(address)})` : found;
      })
      .replace(new RegExp(PICTURE, 'gi'), toMarkdown),
  );
}

function toMarkdown(tag: string): string {
  const source = readAttribute(tag, 'src').trim();
  const name = readAttribute(tag, 'alt').replace(/[[\]\\<>`]/g, '');
  const title = readAttribute(tag, 'title').replace(/\s+/g, ' ').replace(/["\\]/g, '\\$&');
  return source ? `![${name.replace(/\s+/g, ' ')}](${toDestination(source)}${title && ` "${title}"`})` : tag;
}

function readAttribute(tag: string, name: string): string {
  const found = new RegExp(String.raw`\s${name}\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s"'>]+))`, 'i').exec(tag);
  return (found?.[1] ?? found?.[2] ?? found?.[3] ?? '').replaceAll('&amp;', '&');
}
