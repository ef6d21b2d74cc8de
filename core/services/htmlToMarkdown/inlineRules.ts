import { BARE_ADDRESS } from '../../../common/markdown/bareAddresses';
import { LINK_START } from './convertByRules';
import { toDestination } from './destination';
import type { HtmlElement, HtmlNode, Rule } from './dom';
import { resolvePicture, resolveWebTarget } from './webTarget';

export function createInlineRules(pageUrl: string | undefined): readonly Rule[] {
  const writeTarget = (element: HtmlElement, attribute: 'href' | 'src') => {
    const resolve = attribute === 'src' ? resolvePicture : resolveWebTarget;
    const given = element.getAttribute(attribute)?.trim();
    const address = given && pageUrl ? resolve(given, pageUrl) : given;
    if (!address) return undefined;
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
        // A link in Markdown cannot hold blocks.
        if (!target || content.trim().includes('\n\n') || /^\s*#+ /.test(content)) return content;
        const label = link.children.length === 0 ? content.replace(BARE_ADDRESS, escapeAddress) : content;
        return content.trim() && `${LINK_START}[${toOneLine(label)}]${target}`;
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
