import { findAll, type HtmlElement, type Maker, moveInto, type Root, styleOf } from './dom';
import { type ListTag, OpenLists } from './OpenLists';

/** All that the lists of a note can show. "(b)", "3.2" and "第三条" are words, which other texts refer to. */
const NUMBER = /^\(?\d+[.)]\s+$/;
const BULLET = /^[·•§▪–\-oØüvq]\s/;
/** Where a mark is named as such: ● is the letter "l" in a font of signs, and ■ an "n". */
const ANY_BULLET = /^[^\p{N}\s\p{Script=Han}]\s/u;

/** Word processors write the items of a list as paragraphs that begin with their mark. These become lists again. */
export function restoreWordLists(root: Root, maker: Maker): void {
  const lists = new OpenLists(maker);
  for (const paragraph of findAll(root, 'p[class*="MsoList"], p[style*="mso-list"]')) {
    const found = findMark(paragraph);
    if (!found) continue;
    const { mark, tag } = found;
    const level = findLevel(paragraph);
    const text = mark.textContent?.trim() ?? '';
    if (!tag) {
      mark.replaceWith(`${text} `);
      lists.addWords(paragraph, level);
      continue;
    }
    mark.remove();
    const item = maker.createElement('li');
    moveInto(item, paragraph);
    const [digits] = (tag === 'ol' && /\d+/.exec(text)) || [];
    lists.add({ place: paragraph, item, tag, level, number: digits ? Number(digits) : undefined });
    paragraph.remove();
  }
}

/** Without a tag it is words, which stay in the text. */
function findMark(paragraph: HtmlElement): { readonly mark: HtmlElement; readonly tag?: ListTag } | null {
  const [name, style] = ['class', 'style'].map((attribute) => paragraph.getAttribute(attribute) ?? '');
  if (!/\bMsoList/.test(name ?? '') && !/mso-list:\s*l\d/.test(style ?? '')) return null;
  const named = paragraph.querySelector('[style*="mso-list:Ignore"]');
  const mark = named ?? paragraph.querySelector('span');
  const text = mark?.textContent ?? '';
  if (!mark || text.length >= 40) return null;
  if (NUMBER.test(text)) return { mark, tag: 'ol' };
  if ((named ? ANY_BULLET : BULLET).test(text)) return { mark, tag: 'ul' };
  return named && text.trim() ? { mark } : null;
}

/** Without a level of its own, a paragraph tells it by its indentation. */
function findLevel(paragraph: HtmlElement): number {
  const style = styleOf(paragraph);
  const [, level] = /\blevel(\d)/.exec(style) ?? [];
  const [, points] = /margin-left:\s*([\d.]+)pt/.exec(style) ?? [];
  return level ? Number(level) : Math.max(1, Math.round(Number(points ?? 36) / 36));
}
