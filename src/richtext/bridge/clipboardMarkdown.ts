import type { Editor } from '@tiptap/core';
import { Fragment, Mark, type Node, type Schema, Slice } from '@tiptap/pm/model';
import { normalizeLinkHref } from '../../markdown/links/normalizeLinkHref';
import { NO_BREAK_SPACE, ZERO_WIDTH_SPACE } from '../../markdown/normalise/blanks';
import { protectCodeAndMath } from '../../markdown/normalise/protectCodeAndMath';
import { notifyWarning } from '../../ui/notify/notify';
import { withoutLineBelow } from '../paste/cutEnds';
import { isOwnTarget } from '../schema/link';
import { plainText } from '../schema/plainText';
import { containsFunctionSource } from './containsFunctionSource';
import { describeContent } from './describeContent';
import { writeMarkdown } from './writeMarkdown';
import { isList } from './writing/listRules';

/** The plain text that copy and cut put on the clipboard. Most programs show it as it stands. */
export function clipboardMarkdown(editor: Editor, copied: Slice = editor.state.selection.content()): string {
  const slice = copied.openEnd > 0 ? endWithWords(copied) : copied;
  const text = plainText(slice.content);
  if (isSource(slice)) return text;
  const shown = new Slice(dropOwnMarks(slice.content), slice.openStart, slice.openEnd);
  if (isPlain(shown)) return asSeen(text);
  const markdown = writeShown(describeContent(toBlocks(editor.schema, shown)));
  if (!containsFunctionSource(text, markdown)) return markdown;
  notifyWarning('复制时格式转换异常，已改为纯文本复制，笔记内容未改动');
  return text;
}

/** As it would be stored. */
export function sliceToMarkdown(schema: Schema, copied: Slice): string {
  return writeMarkdown(toBlocks(schema, copied.openEnd > 0 ? endWithWords(copied) : copied));
}

/** A heading or an item that is selected only up to its start would leave its signs. */
function endWithWords(slice: Slice): Slice {
  const content = withoutLineBelow(slice.content);
  const isSame = content.size === 0 || content.eq(slice.content);
  return isSame ? slice : new Slice(content, slice.openStart, 0);
}

/** The one text block in which a selection begins and ends, if there is one. */
export function findOnlyTextblock({ content, openStart, openEnd }: Slice) {
  let only = content.childCount === 1 ? content.firstChild : null;
  for (let depth = 1; only && depth <= Math.min(openStart, openEnd); depth++) {
    if (only.isTextblock) return only;
    only = only.childCount === 1 ? only.firstChild : null;
  }
  return undefined;
}

/** A whole block of code is copied like its text, and so is one that shows its source. */
function isSource(slice: Slice): boolean {
  const { firstChild, childCount } = slice.content;
  const only = findOnlyTextblock(slice) ?? (childCount === 1 ? firstChild : null);
  return only?.type.spec.code || only?.type.name === 'verbatimBlock';
}

/** Whether it is nothing but words of one block: a path, a command, a password. */
function isPlain(slice: Slice): boolean {
  const { firstChild, childCount } = slice.content;
  const paragraph = childCount === 1 && firstChild?.type.name === 'paragraph' ? firstChild : undefined;
  const nodes = (findOnlyTextblock(slice) ?? paragraph)?.children ?? [];
  const look = nodes[0]?.marks ?? [];
  const isBare = ({ type, marks }: Node) =>
    /^(?:text|hardBreak)$/.test(type.name) && Mark.sameSet(marks, look);
  return nodes.length > 0 && !look.some(({ type }) => type.name === 'link') && nodes.every(isBare);
}

/**
 * Colours are there for notes alone, and so are links to notes and stored files. An address that is a link to itself is nothing but
 * its letters, and so is a character that the note has spelled out.
 */
function dropOwnMarks(content: Fragment): Fragment {
  const isOwn = ({ text }: Node, { type, attrs }: Mark) => {
    if (type.name !== 'link') return /^(?:literal|textColor|underline)$/.test(type.name);
    if (isOwnTarget(attrs.href)) return true;
    const address = normalizeLinkHref(text);
    return !attrs.title && address !== '' && address === normalizeLinkHref(attrs.href);
  };
  const withoutColor = (mark: Mark) => (mark.type.name === 'highlight' ? mark.type.create() : mark);
  return mapTexts(content, (node) =>
    node.mark(node.marks.filter((mark) => !isOwn(node, mark)).map(withoutColor)),
  );
}

function asSeen(text: string): string {
  return text.replaceAll(NO_BREAK_SPACE, ' ').replaceAll(ZERO_WIDTH_SPACE, '');
}

/** Words from within one line come without the bullet, the hashes or the table around them, and so does a single cell. */
function toBlocks(schema: Schema, slice: Slice): Fragment {
  const content = findOnlyTextblock(slice)?.content ?? takeOutItems(takeOutCell(slice.content));
  const wrap = (name: string) => Fragment.from(schema.nodes[name]?.create(null, content));
  if (content.firstChild?.isInline) return wrap('paragraph');
  return content.firstChild?.type.name === 'tableRow' ? wrap('table') : content;
}

/** Items below another one come without the list around them. */
function takeOutItems(content: Fragment): Fragment {
  const [list, ...lists] = content.content;
  const [item, ...items] = list && isList(list) ? list.children : [];
  const [inner, ...blocks] = item?.children ?? [];
  const isAlone = inner && isList(inner) && lists.length + items.length + blocks.length === 0;
  return isAlone ? takeOutItems(Fragment.from(inner)) : content;
}

function takeOutCell(content: Fragment): Fragment {
  const isTablePart = (node: Node | null) => /^table/.test(node?.type.name ?? '');
  let inside = content;
  while (inside.childCount === 1 && isTablePart(inside.firstChild)) inside = inside.child(0).content;
  return isTablePart(inside.firstChild) ? content : inside;
}

/** The signs of Markdown, but for the one that would part a table's cell. */
const SIGNS = /[!-/:-@[-`{}~]/g;
const DISGUISE = 0x10fe00;

/** Markdown in which the words stand as they read. The writer gets their signs as letters, which need no backslashes. */
function writeShown(blocks: Fragment): string {
  const hide = (sign: string) => String.fromCodePoint(DISGUISE + (sign.codePointAt(0) ?? 0));
  const disguised = mapTexts(blocks, (node, before) => {
    // Indentation would be code.
    const beginsLine = node.marks.length === 0 && (!before || before.type.name === 'hardBreak');
    const words = beginsLine
      ? node.text?.replace(/^\s+/, (blanks) => hide(' ').repeat(blanks.length))
      : node.text;
    return node.type.schema.text((words ?? '').replace(SIGNS, hide), node.marks);
  });
  const markdown = protectCodeAndMath(writeMarkdown(disguised), simplify);
  return markdown
    .trimEnd()
    .replace(/[\u{10fe00}-\u{10feff}]/gu, (letter) =>
      String.fromCodePoint((letter.codePointAt(0) ?? 0) - DISGUISE),
    );
}

/** Of several ways to write the same, the one that reads best. All signs here are those of Markdown. */
function simplify(markdown: string): string {
  return markdown
    .replaceAll('\\\n', '\n')
    .replaceAll('<br>', ' ')
    .replace(/\]\(<([^\s<>()]*)>/g, ']($1');
}

function mapTexts(content: Fragment, change: (text: Node, before?: Node) => Node): Fragment {
  return Fragment.fromArray(
    content.content.map((node, index, all) => {
      if (node.isText)
        return node.marks.some(({ type }) => type.spec.code) ? node : change(node, all[index - 1]);
      return node.type.spec.code ? node : node.copy(mapTexts(node.content, change));
    }),
  );
}
