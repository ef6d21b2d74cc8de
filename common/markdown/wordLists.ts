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
  remove(): void;
}

interface OpenList<Self> {
  readonly level: number;
  readonly tag: 'ol' | 'ul';
  readonly list: Self;
  item: Self;
}

const NUMBER = /^\(?(?:\d+|[a-z]{1,4})[.)]/i;
const BULLET = /^[·•§▪–\-oØüvq]\s/;
/** Where a mark is named as such: ● is the letter "l" in a font of signs, and ■ an "n". */
const ANY_BULLET = /^[^\d\s\p{Script=Han}]\s/u;

/** Word processors write the items of a list as paragraphs that begin with their mark. These become lists again. */
export function restoreLists<Self extends Element<Self, Child>, Child>(
  paragraphs: ArrayLike<Self>,
  create: (tag: 'ol' | 'ul' | 'li') => Self,
): void {
  let open: OpenList<Self>[] = [];
  for (const paragraph of Array.from(paragraphs)) {
    const mark = findMark(paragraph);
    if (!mark) continue;
    if (paragraph.previousElementSibling !== open[0]?.list) open = [];

    const level = findLevel(paragraph);
    const text = mark.textContent?.trim() ?? '';
    const tag = NUMBER.test(text) ? 'ol' : 'ul';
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
      const [number] = /\d+(?=\D*$)/.exec(text) ?? []; // The last of "3.2."
      if (tag === 'ol' && number) list.setAttribute('start', number);
      list.append(item);
      if (last) last.item.append(list);
      else paragraph.before(list);
      open.push({ level, tag, list, item });
    }
    paragraph.remove();
  }
}

function findMark<Self extends Element<Self, unknown>>(paragraph: Self): Self | null {
  const [name, style] = ['class', 'style'].map((attribute) => paragraph.getAttribute(attribute) ?? '');
  if (!/\bMsoList/.test(name ?? '') && !/mso-list:\s*l\d/.test(style ?? '')) return null;
  const named = paragraph.querySelector('[style*="mso-list:Ignore"]');
  const mark = named ?? paragraph.querySelector('span');
  const text = mark?.textContent ?? '';
  const isMark =
    text.length < 40 && ((named ? ANY_BULLET : BULLET).test(text) || (NUMBER.test(text) && /\s$/.test(text)));
  return mark && isMark ? mark : null;
}

/** Without a level of its own, a paragraph tells it by its indentation. */
function findLevel(paragraph: Pick<Element<unknown, unknown>, 'getAttribute'>): number {
  const style = paragraph.getAttribute('style') ?? '';
  const [, level] = /\blevel(\d)/.exec(style) ?? [];
  const [, points] = /margin-left:\s*([\d.]+)pt/.exec(style) ?? [];
  return level ? Number(level) : Math.max(1, Math.round(Number(points ?? 36) / 36));
}
