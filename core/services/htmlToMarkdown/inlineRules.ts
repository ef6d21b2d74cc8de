import { BARE_ADDRESS } from './bareAddresses';
import { toDestination } from './destination';
import type { HtmlElement, Rule } from './dom';
import { raisedText } from './raisedText';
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
    { tags: ['del', 's', 'strike'], write: (content) => content.trim() && `~~${content}~~` },
    { tags: ['sup'], write: writeRaised },
    {
      tags: ['a'],
      write: (content, link) => {
        const target = writeTarget(link, 'href');
        // A link in Markdown cannot hold blocks.
        if (!target || content.trim().includes('\n\n') || /^\s*#+ /.test(content)) return content;
        const label = link.children.length === 0 ? content.replace(BARE_ADDRESS, escapeAddress) : content;
        return content.trim() && `[${toOneLine(label)}]${target}`;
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

function writeRaised(content: string, raised: HtmlElement): string {
  const isMark = !raised.previousSibling || Boolean(raised.querySelector('a'));
  return isMark ? content : raisedText(content.trim().replace(/^\\(?=[-+])/, ''));
}

/** In the text of a link, an address is text like any other. */
function escapeAddress(address: string): string {
  return address.replace(/[\\`*_~=$&[\]]/g, '\\$&');
}

function toOneLine(text: string): string {
  return text.replace(/\s+/g, ' ').trim();
}
