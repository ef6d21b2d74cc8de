import { hasAddressEnd, trimUnseen } from '../../../common/markdown/addressEdges';
import { normalizeLinkHref } from '../../markdown/links/normalizeLinkHref';
import { pasteParser } from './pasteParser';

export interface PastedLink {
  readonly href: string;
  readonly label: string;
  /** Not so for a word with a dot, which may be a file's name. */
  readonly isCertain: boolean;
}

const ADDRESS = /^[<“]?(?:[a-z]+:\/\/|mailto:|tel:|www\.)/i;

/** For a text that is one address, or one link in Markdown, and nothing else. */
export function detectPastedLink(pasted: string): PastedLink | null {
  const text = trimUnseen(pasted);
  if (text === '' || /[\r\n]/.test(text)) return null;
  if (text.startsWith('[')) return readMarkdownLink(text);
  const label = text.replace(/^[<“]|[>”]$/g, '');
  const href = /\s/.test(text) || hasAddressEnd(label) ? '' : normalizeLinkHref(text);
  const isCertain = ADDRESS.test(text);
  // Any word with a dot can be read as a host, "report.docx" too.
  const isGuess = !isCertain && href.startsWith('https:');
  const isLink = href && (!isGuess || pasteParser.linkify.match(label)?.[0]?.raw === label);
  return isLink ? { href, label, isCertain } : null;
}

function readMarkdownLink(text: string): PastedLink | null {
  const [open, ...inner] = pasteParser.parseInline(text, {})[0]?.children ?? [];
  const close = inner.pop();
  if (open?.type !== 'link_open' || close?.type !== 'link_close') return null;
  const href = inner.every(({ type }) => type === 'text') && normalizeLinkHref(open.attrGet('href'));
  return href ? { href, label: inner.map(({ content }) => content).join('') || href, isCertain: true } : null;
}
