import { escapeInline } from '../../../common/markdown/plainText';
import { blankOutCode } from '../../../common/markdown/wikiLinks';
import type { NoteType } from '../../../common/types/notes/note';
import { noteDisplayTitle } from '../notes/noteTitles';
import { replaceMarkdownLinks } from '../previews/markdownLinks';

type ItemLinkKind = 'note' | 'todo' | 'todo-list';

/** Links name the `sync_id`, which is the same on all devices, and the `id` only without one. */
export interface ItemReference {
  readonly id?: string | number | null;
  readonly sync_id?: string | null;
}

export interface LinkedItem extends ItemReference {
  readonly title?: string | null;
  readonly content?: string | null;
  readonly note_type?: NoteType | null;
}

const UNNAMED = '未命名';

/** Markdown would end the link at a parenthesis, which URI encoding leaves as it is. */
const PARENTHESES: Readonly<Record<string, string>> = { '(': '%28', ')': '%29' };

const ITEM_ADDRESS = /^app:\/\/(note|todo|todo-list)\/([^\s)>]+)$/;

export function itemRef({ sync_id, id }: ItemReference): string {
  return String(sync_id || (id ?? ''));
}

/** The address under which notes and todos link an item. */
export function appLink(kind: ItemLinkKind | 'whiteboard' | 'widget', id: string | number): string {
  const segment = encodeURIComponent(id).replace(/[()]/g, (parenthesis) => PARENTHESES[parenthesis] ?? '');
  return `app://${kind}/${segment}`;
}

export function appLinkMarkdown(kind: ItemLinkKind, item: LinkedItem): string {
  const label = escapeInline(nameItem(kind, item).replace(/[\\[\]\r\n]/g, ' '));
  return `[${label}](${appLink(kind, itemRef(item))})`;
}

/** The items of one kind that a Markdown text links, as `itemRef` names them. Links in code don't count. */
export function extractAppLinkIds(markdown: string | null | undefined, kind: ItemLinkKind): Set<string> {
  const ids = new Set<string>();
  if (!markdown?.includes('app://')) return ids;
  replaceMarkdownLinks(blankOutCode(markdown), '[', (_label, target) => {
    const [, linkedKind, id = ''] = ITEM_ADDRESS.exec(target) ?? [];
    if (linkedKind === kind) addDecoded(ids, id);
    return '';
  });
  return ids;
}

export function refSetHasItem(item: ItemReference, ids: ReadonlySet<string>): boolean {
  return ids.has(itemRef(item));
}

/** A note without a title goes by the name that lists give it, not by its whole text. */
function nameItem(kind: ItemLinkKind, item: LinkedItem): string {
  if (item.title) return item.title;
  if (kind === 'note') return noteDisplayTitle({ ...item, id: item.id ?? itemRef(item) }, UNNAMED);
  return item.content || UNNAMED;
}

function addDecoded(ids: Set<string>, id: string): void {
  try {
    ids.add(decodeURIComponent(id));
  } catch {
    // Written by hand; the other links of the text still count.
  }
}
