/** What browsers and the core's page reader have in common. */
interface Element<Self, Child> {
  readonly textContent: string | null;
  readonly childNodes: ArrayLike<Child>;
  readonly previousElementSibling: object | null;
  getAttribute(name: string): string | null;
  setAttribute(name: string, value: string): void;
  querySelector(selector: string): Self | null | undefined;
  before(...nodes: Self[]): void;
  append(...nodes: (Child | Self)[]): void;
  replaceWith(...nodes: string[]): void;
  remove(): void;
}

interface OpenList<Self> {
  readonly level: number;
  readonly tag: 'ol' | 'ul';
  readonly list: Self;
  item: Self;
}

/** All that the lists of a note can show. "(b)", "3.2" and "第三条" are words, which other texts refer to. */
const NUMBER = /^\(?\d+[.)]\s+$/;
const BULLET = /^[·•§▪–\-oØüvq]\s/;
/** Where a mark is named as such: ● is the letter "l" in a font of signs, and ■ an "n". */
const ANY_BULLET = /^[^\p{N}\s\p{Script=Han}]\s/u;

/** Word processors write the items of a list as paragraphs that begin with their mark. These become lists again. */
export function restoreLists<Self extends Element<Self, Child>, Child>(
  paragraphs: ArrayLike<Self>,
  create: (tag: 'ol' | 'ul' | 'li') => Self,
): void {
  let open: OpenList<Self>[] = [];
  for (const paragraph of Array.from(paragraphs)) {
    const found = findMark(paragraph);
    if (!found) continue;
    const { mark, tag } = found;
    if (paragraph.previousElementSibling !== open[0]?.list) open = [];

    const level = findLevel(paragraph);
    const text = mark.textContent?.trim() ?? '';
    if (!tag) {
      mark.replaceWith(`${text} `);
      open = open.filter((list) => list.level < level);
      open.at(-1)?.item.append(paragraph);
      continue;
    }
    mark.remove();
    const item = create('li');
    item.append(...Array.from(paragraph.childNodes));
    open = open.filter((list) => list.level < level || (list.level === level && list.tag === tag));
    const last = open.at(-1);
    if (last?.level === level) {
      last.list.append(item);
      last.item = item;
    } else {
      const list = create(tag);
      const [number] = /\d+/.exec(text) ?? [];
      if (tag === 'ol' && number) list.setAttribute('start', number);
      list.append(item);
      if (last) last.item.append(list);
      else paragraph.before(list);
      open.push({ level, tag, list, item });
    }
    paragraph.remove();
  }
}

/** Without a tag it is words, which stay in the text. */
function findMark<Self extends Element<Self, unknown>>(
  paragraph: Self,
): { readonly mark: Self; readonly tag?: 'ol' | 'ul' } | null {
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
function findLevel(paragraph: Pick<Element<unknown, unknown>, 'getAttribute'>): number {
  const style = paragraph.getAttribute('style') ?? '';
  const [, level] = /\blevel(\d)/.exec(style) ?? [];
  const [, points] = /margin-left:\s*([\d.]+)pt/.exec(style) ?? [];
  return level ? Number(level) : Math.max(1, Math.round(Number(points ?? 36) / 36));
}
