import { BARE_ADDRESS } from '../../../common/markdown/bareAddresses';
import { BLOCK_START } from './blockRules';
import { LINK_START } from './convertByRules';
import { toDestination } from './destination';
import type { HtmlElement, HtmlNode, Rule } from './dom';
import { resolvePicture, resolveWebTarget } from './webTarget';

const PICTURES = /!\[[^[\]]*\]\([^\s()]+(?: "[^"]*")?\)/g;
const PICTURE_FILE = /^[^\s?#]+\.(?:jpe?g|png|gif|webp|avif)(?=[\s?#)])/i;

export function createInlineRules(pageUrl: string | undefined): readonly Rule[] {
  const writeTarget = (element: HtmlElement, attribute: 'href' | 'src') => {
    const resolve = attribute === 'src' ? resolvePicture : resolveWebTarget;
    const given = element.getAttribute(attribute)?.trim();
    const address = given && pageUrl ? resolve(given, pageUrl) : given;
    // A "#" alone leads to no part of the page: it is for a script.
    if (!address || given === '#') return undefined;
    const title = toOneLine(element.getAttribute('title') ?? '').replace(/["\\]/g, '\\$&');
    return `(${toDestination(address)}${title && ` "${title}"`})`;
  };
  return [
    { tags: ['br'], write: (_content, end) => (isInHeading(end) ? ' ' : '  \n') },
    { tags: ['code'], write: (_content, code) => writeCode(readCode(code)) },
    {
      tags: ['a'],
      write: (content, link) => {
        const target = writeTarget(link, 'href');
        if (!target) return content;
        const blocks = content.trim().split(/(\n{2,})/);
        if (blocks.length > 1 || /^#+ /.test(blocks[0] ?? '')) return linkBlocks(blocks, target);
        const label = link.children.length === 0 ? content.replace(BARE_ADDRESS, escapeAddress) : content;
        return writeLink(label, target);
      },
    },
    {
      tags: ['img'],
      write: (_content, picture) => {
        const target = writeTarget(picture, 'src');
        const text = toOneLine((picture.getAttribute('alt') ?? '').replace(/[[\]\\<>`]/g, ''));
        return target ? `![${text}]${target}` : text;
      },
    },
  ];
}

/**
 * A link in Markdown cannot hold blocks: the first with words has it, such as the title of a card. Where a click only enlarges a
 * picture, that has it.
 */
function linkBlocks(blocks: readonly string[], target: string): string {
  const hasWords = (block: string) => /[\p{L}\p{N}]/u.test(block.replace(PICTURES, ''));
  const at = PICTURE_FILE.test(target) ? 0 : Math.max(blocks.findIndex(hasWords), 0);
  const [, sign = '', words = ''] = /^(#+ )?(.*)$/s.exec(blocks[at] ?? '') ?? [];
  const linked = BLOCK_START.test(words) ? blocks : blocks.with(at, `${sign}${writeLink(words, target)}`);
  return `\n\n${linked.join('')}\n\n`;
}

function writeLink(words: string, target: string): string {
  return words.trim() && `${LINK_START}[${toOneLine(words)}]${target}`;
}

/** A heading in Markdown is a single line. */
function isInHeading({ parentNode }: HtmlNode): boolean {
  return parentNode !== null && (/^H[1-6]$/.test(parentNode.nodeName) || isInHeading(parentNode));
}

/** Between backticks every mark of a note would be shown. */
function readCode(node: HtmlNode): string {
  if (node.childNodes.length === 0) return node.nodeName === 'BR' ? ' ' : (node.textContent ?? '');
  return Array.from(node.childNodes, readCode).join('');
}

function writeCode(text: string): string {
  // What indents the line of a cell can't break.
  const code = text
    .replace(/[^\S\u00a0]+/g, ' ')
    .replace(/^ | $/g, '')
    .replaceAll('\u00a0', ' ');
  const longestRun = (code.match(/`+/g) ?? []).reduce((most, run) => Math.max(most, run.length), 0);
  const fence = '`'.repeat(longestRun + 1);
  const gap = /^`|`$/.test(code) ? ' ' : '';
  return code.trim() && `${fence}${gap}${code}${gap}${fence}`;
}

/** In the text of a link, an address is text like any other. */
function escapeAddress(address: string): string {
  return address.replace(/[\\`*_~=$&[\]]/g, '\\$&');
}

function toOneLine(text: string): string {
  return text.replace(/\s+/g, ' ').trim();
}
