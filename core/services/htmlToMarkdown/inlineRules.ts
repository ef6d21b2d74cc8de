import { toDestination } from './destination';
import type { HtmlElement, Rule } from './dom';

export function createInlineRules(pageUrl: string | undefined): readonly Rule[] {
  const writeTarget = (element: HtmlElement, attribute: string) => {
    const given = element.getAttribute(attribute)?.trim();
    if (!given) return undefined;
    const address = pageUrl && URL.canParse(given, pageUrl) ? new URL(given, pageUrl).href : given;
    const title = toOneLine(element.getAttribute('title') ?? '').replace(/["\\]/g, '\\$&');
    return `(${toDestination(address)}${title && ` "${title}"`})`;
  };
  return [
    { tags: ['del', 's', 'strike'], write: (content) => content.trim() && `~~${content}~~` },
    {
      tags: ['a'],
      write: (content, link) => {
        const target = writeTarget(link, 'href');
        // A link in Markdown cannot hold blocks.
        if (!target || content.trim().includes('\n\n') || /^\s*#+ /.test(content)) return content;
        return content.trim() && `[${toOneLine(content)}]${target}`;
      },
    },
    {
      tags: ['img'],
      write: (_content, picture) => {
        const target = writeTarget(picture, 'src');
        const text = toOneLine((picture.getAttribute('alt') ?? '').replace(/[[\]\\<>`]/g, ''));
        return target ? `![${text}]${target}` : '';
      },
    },
  ];
}

function toOneLine(text: string): string {
  return text.replace(/\s+/g, ' ').trim();
}
