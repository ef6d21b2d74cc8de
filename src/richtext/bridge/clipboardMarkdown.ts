import type { Editor } from '@tiptap/core';
import { Fragment, type Node, type Schema, type Slice } from '@tiptap/pm/model';
import { NO_BREAK_SPACE, ZERO_WIDTH_SPACE } from '../../markdown/normalise/blanks';
import { protectCodeAndMath } from '../../markdown/normalise/protectCodeAndMath';
import { notifyWarning } from '../../ui/notify/notify';
import { plainText } from '../schema/plainText';
import { containsFunctionSource } from './containsFunctionSource';
import { writeMarkdown } from './writeMarkdown';

/** The plain text that copy and cut put on the clipboard. */
export function clipboardMarkdown(editor: Editor, slice: Slice = editor.state.selection.content()): string {
  const markdown = writeMarkdown(toBlocks(editor.schema, slice));
  const text = plainText(slice.content);
  if (!containsFunctionSource(text, markdown)) {
    if (isInCode(slice)) return text;
    return isPlain(slice) ? asSeen(text) : relaxClipboardEscapes(markdown.trimEnd());
  }
  notifyWarning('复制时格式转换异常，已改为纯文本复制，笔记内容未改动');
  return text;
}

/** The one text block in which a selection begins and ends, if there is one. */
function findOnlyTextblock({ content, openStart, openEnd }: Slice) {
  let only = content.childCount === 1 ? content.firstChild : null;
  for (let depth = 1; only && depth <= Math.min(openStart, openEnd); depth++) {
    if (only.isTextblock) return only;
    only = only.childCount === 1 ? only.firstChild : null;
  }
  return undefined;
}

function isInCode(slice: Slice): boolean {
  return findOnlyTextblock(slice)?.type.spec.code ?? false;
}

/** Whether it is nothing but words of one block: a path, a command, a password. */
function isPlain(slice: Slice): boolean {
  const { firstChild, childCount } = slice.content;
  const paragraph = childCount === 1 && firstChild?.type.name === 'paragraph' ? firstChild : undefined;
  const nodes = (findOnlyTextblock(slice) ?? paragraph)?.children ?? [];
  const isBare = ({ type, marks }: Node) =>
    /^(?:text|hardBreak)$/.test(type.name) && marks.every((mark) => mark.type.name === 'literal');
  return nodes.length > 0 && nodes.every(isBare);
}

function asSeen(text: string): string {
  return text.replaceAll(NO_BREAK_SPACE, ' ').replaceAll(ZERO_WIDTH_SPACE, '');
}

/** Words from within one line come without the bullet, the hashes or the table around them. */
function toBlocks(schema: Schema, slice: Slice): Fragment {
  const content = findOnlyTextblock(slice)?.content ?? slice.content;
  const wrap = (name: string) => Fragment.from(schema.nodes[name]?.create(null, content));
  if (content.firstChild?.isInline) return wrap('paragraph');
  return content.firstChild?.type.name === 'tableRow' ? wrap('table') : content;
}

/** Takes off the backslashes that only a parser needs: the text is mostly pasted where nobody reads Markdown. */
function relaxClipboardEscapes(markdown: string): string {
  return protectCodeAndMath(markdown, (text) =>
    text.replace(/(?<![\\~])\\~(?!\\?~)/g, '~').replace(/\\?\[([^[\]\n]*)\\\](?![([:\]])/g, '[$1]'),
  );
}
