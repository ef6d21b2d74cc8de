import { parseWikiLinkTarget, WIKI_LINK, type WikiLink } from '../../../common/markdown/wikiLinks';

interface FoundWikiLink {
  readonly index: number;
  /** With its brackets. */
  readonly text: string;
  readonly attributes: WikiLink & { readonly text: string };
}

/** The wiki links of a text. Embeds (`![[…]]`) and brackets without a target are none. */
export function findWikiLinks(text: string): FoundWikiLink[] {
  if (!text.includes(']]')) return [];
  return [...text.matchAll(new RegExp(WIKI_LINK, 'g'))]
    .map(({ index, 0: link }) => {
      const inner = link.slice('[['.length, -']]'.length);
      return { index, text: link, attributes: { ...parseWikiLinkTarget(inner), text: inner } };
    })
    .filter(({ index, attributes }) => text[index - 1] !== '!' && attributes.target !== '');
}
