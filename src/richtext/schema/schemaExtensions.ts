import type { AnyExtension } from '@tiptap/core';
import { HardBreak } from '@tiptap/extension-hard-break';
import { TaskList } from '@tiptap/extension-list';
import { Table, TableRow } from '@tiptap/extension-table';
import { Text } from '@tiptap/extension-text';
import { StarterKit } from '@tiptap/starter-kit';
import { cells } from './cells';
import { NoteCode } from './code';
import { NoteCodeBlock } from './codeBlock';
import { WhiteboardEmbed, WidgetEmbed } from './embeds';
import { NoteHighlight } from './highlight';
import { NoteImage } from './image';
import { NoteLink } from './link';
import { NoteBulletList, NoteListItem, NoteOrderedList, TightLists } from './lists';
import { Literal } from './literal';
import { BlockMath, InlineMath } from './math';
import { NoteTaskItem } from './taskItem';
import { TextColor } from './textColor';
import { NoteBold, NoteItalic, NoteStrike } from './typedMarks';
import { NoteUnderline } from './underline';
import { VerbatimBlock, VerbatimInline } from './verbatim';
import { WikiLink } from './wikiLink';

const StandardSet = StarterKit.extend({
  // Below a quote that ends a note, the caret finds a place to write on, as below a table.
  extendNodeSchema: ({ name }) => (name === 'blockquote' ? { createGapCursor: true } : {}),
}).configure({
  undoRedo: { depth: 50, newGroupDelay: 500 },
  // It adds a paragraph at the first click, which would count as an edit.
  trailingNode: false,
  bold: false,
  bulletList: false,
  code: false,
  codeBlock: false,
  hardBreak: false,
  italic: false,
  link: false,
  listItem: false,
  orderedList: false,
  strike: false,
  text: false,
  underline: false,
});

/** Shift+Enter begins a new line in code, too. Ctrl+Enter leaves it. */
const LineBreak = HardBreak.extend({
  addKeyboardShortcuts() {
    return {
      ...this.parent?.(),
      'Shift-Enter': ({ editor }) => editor.commands.newlineInCode() || editor.commands.setHardBreak(),
    };
  },
});

/**
 * Every node and mark of a note. Each of `own` takes the place of the extension with its name, as one that was given a
 * view or options does; those with other names follow at the end.
 */
export function schemaExtensions(own: readonly AnyExtension[] = []): AnyExtension[] {
  const all: readonly AnyExtension[] = [
    StandardSet,
    NoteBold,
    NoteItalic,
    NoteBulletList,
    NoteOrderedList,
    NoteListItem,
    TightLists,
    LineBreak,
    NoteHighlight,
    TextColor,
    NoteUnderline,
    NoteStrike,
    InlineMath,
    WhiteboardEmbed,
    WidgetEmbed,
    BlockMath,
    Text,
    NoteLink,
    NoteImage,
    TaskList,
    NoteTaskItem,
    Table.configure({ resizable: true }),
    TableRow,
    NoteCodeBlock,
    WikiLink,
    NoteCode,
    Literal,
    VerbatimBlock,
    VerbatimInline,
    ...own,
  ];
  return [...new Map([...all, ...cells(all)].map((extension) => [extension.name, extension])).values()];
}
