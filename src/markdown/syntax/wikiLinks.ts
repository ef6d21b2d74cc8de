import type { MarkdownIt, StateInline } from 'markdown-it';
import { CloserFinder } from '../../../common/markdown/CloserFinder';
import {
  type IsTitle,
  parseWikiLinkTarget,
  WIKI_LINK,
  type WikiLink,
} from '../../../common/markdown/wikiLinks';
import { addElementRule, type TextElement } from './addElementRule';
import type { ClassOption } from './classOption';
import { perText } from './perText';

export interface WikiLinkOptions extends ClassOption {
  /** Stands before the title in an address. */
  readonly baseUrl?: string;
  /** Titles may hold the signs that divide a link. */
  readonly isTitle?: IsTitle;
  /** Gives a link its address. One that contains "__not_found__" marks it as leading nowhere. */
  readonly resolveLink?: (target: string, section: string) => string;
  /** The caller answers clicks. */
  readonly isClickable?: boolean;
}

interface FoundLink extends WikiLink {
  /** What stands between the brackets. */
  readonly text: string;
  readonly end: number;
}

/** `[[title#section|alias]]`, and the content of the other note with `![[title#section]]` */
export function wikiLinkPlugin(md: MarkdownIt, options: WikiLinkOptions = {}): void {
  const { className = 'markdown-wiki-link' } = options;
  const embedClass = `${className}-embed`;

  const readEmbed = (state: StateInline) => {
    const link = findLink(state, '![[', options.isTitle);
    return link && makeEmbed(link, embedClass);
  };
  // Whoever shows the page puts the other note in the place of this.
  const wrapTitle = (title: string) =>
    `<div class="${embedClass}-placeholder"><span class="${embedClass}-icon">📄</span>` +
    `<span class="${embedClass}-title">${title}</span></div>`;
  addElementRule(md, 'link', 'wiki_embed', readEmbed, wrapTitle);

  addElementRule(md, 'link', 'wiki_link', (state) => {
    const link = findLink(state, '[[', options.isTitle);
    return link && makeLink(link, className, options);
  });
}

function makeEmbed({ target, section, end }: FoundLink, className: string): TextElement {
  return {
    tag: 'div',
    attributes: {
      class: className,
      'data-embed-target': target,
      'data-embed-section': section || undefined,
    },
    text: section ? `${target} > ${section}` : target,
    end,
  };
}

function makeLink(link: FoundLink, className: string, options: WikiLinkOptions): TextElement {
  const { target, section, alias, text, end } = link;
  const { baseUrl = '#', resolveLink, isClickable } = options;
  const anchor = section && `#${encodePart(section)}`;
  const href = resolveLink?.(target, section) ?? baseUrl + encodePart(target) + anchor;
  const isMissing = href.includes('__not_found__');
  return {
    tag: 'a',
    attributes: {
      class: isMissing ? `${className} ${className}-not-found` : className,
      'data-wiki-text': text === target ? undefined : text,
      href,
      'data-wiki-target': target,
      'data-wiki-section': section || undefined,
      'data-wiki-link': isClickable ? 'true' : undefined,
    },
    text: alias || target || section,
    end,
  };
}

/** Half a character, left over from a cut text, can't be encoded. */
export function encodePart(text: string): string {
  return encodeURIComponent(text.replace(/\p{Surrogate}/gu, '\ufffd'));
}

const LINK_HERE = new RegExp(WIKI_LINK, 'y');
const closersOf = perText((text) => new CloserFinder(text, /\]\]/g));

function findLink(state: StateInline, opener: '[[' | '![[', isTitle?: IsTitle): FoundLink | undefined {
  if (!state.src.startsWith(opener, state.pos)) return undefined;
  const start = state.pos + opener.length;
  const closer = closersOf(state).find(start);
  if (!closer || closer.index + ']]'.length > state.posMax) return undefined;
  LINK_HERE.lastIndex = start - '[['.length;
  // Only a title with brackets of its own ends later.
  const isLonger = LINK_HERE.test(state.src) && LINK_HERE.lastIndex <= state.posMax;
  const end = isLonger ? LINK_HERE.lastIndex : closer.index + ']]'.length;
  const text = state.src.slice(start, end - ']]'.length).trim();
  const link = parseWikiLinkTarget(text, isTitle);
  return link.alias || link.target || link.section ? { ...link, text, end } : undefined;
}
