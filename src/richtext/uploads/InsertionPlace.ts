import {
  type Content,
  createNodeFromContent,
  type Editor,
  type EditorEvents,
  type Range,
} from '@tiptap/core';
import { closeHistory } from '@tiptap/pm/history';
import { Fragment, type ParseOptions, type Schema } from '@tiptap/pm/model';
import type { Selection } from '@tiptap/pm/state';
import { wordUnderWay } from '../../store/saving/wordUnderWay';
import { clamp } from '../../utils/clamp';
import { leaveInserted } from '../editor/leaveInserted';
import { isInCell, toCellContent } from '../schema/cells';

const INSERTED = 'insertedAtPlace';

interface Inserted {
  readonly at: Range;
  readonly end: number;
}

/** Where something goes that takes a while to come. The place follows the edits until it is released. */
export class InsertionPlace {
  private range: Range;
  private readonly selectionAtStart: Selection;

  /** Without a position it is the selection, which is replaced as long as nobody changes it. */
  constructor(
    private readonly editor: Editor,
    position?: number,
  ) {
    const { selection, doc } = editor.state;
    const at = position === undefined ? undefined : clamp(position, 0, doc.content.size);
    this.range = { from: at ?? selection.from, to: at ?? selection.to };
    this.selectionAtStart = selection;
    editor.on('transaction', this.follow);
  }

  /** Whatever is selected stays. */
  goBehind(): void {
    this.range = { from: this.range.to, to: this.range.to };
  }

  /** Nothing happens when the editor has gone meanwhile. */
  async insert(content: Content): Promise<void> {
    const word = wordUnderWay();
    if (word) await word;
    const { editor, range } = this;
    if (editor.isDestroyed) return;
    const { selection } = editor.state;
    // Who has gone on writing elsewhere keeps the caret.
    const updateSelection = selection.eq(this.selectionAtStart) || isSameRange(selection, range);
    // Programs break the lines of their HTML anywhere.
    const parseOptions = { preserveWhitespace: false } as const;
    const isForCell = isInCell(editor.state.doc.resolve(range.from));
    const fitting = isForCell ? readForCell(content, editor.schema, parseOptions) : content;
    editor
      .chain()
      .insertContentAt(range, fitting, { updateSelection, parseOptions })
      .command(({ tr }) => {
        closeHistory(tr).setMeta(INSERTED, { at: range, end: tr.mapping.map(range.to) } satisfies Inserted);
        if (updateSelection) leaveInserted(tr);
        return true;
      })
      .focus(null, { scrollIntoView: updateSelection })
      .run();
  }

  release(): void {
    this.editor.off('transaction', this.follow);
  }

  private readonly follow = ({ transaction, appendedTransactions }: EditorEvents['transaction']): void => {
    const inserted: Inserted | undefined = transaction.getMeta(INSERTED);
    // Files that were meant for one place stand one after the other, ahead of the paragraph made for the caret.
    const isShared = inserted !== undefined && isSameRange(inserted.at, this.range);
    if (isShared) this.range = { from: inserted.end, to: inserted.end };
    const toFollow = isShared ? appendedTransactions : [transaction, ...appendedTransactions];
    const maps = toFollow.flatMap(({ mapping }) => mapping.maps);
    for (const map of maps) {
      const { from, to } = this.range;
      let isTouched = false;
      map.forEach((start, end) => {
        isTouched ||= start < to && end > from;
      });
      const end = map.map(to, -1);
      this.range = { from: isTouched ? end : Math.min(map.map(from), end), to: end };
    }
  };
}

function readForCell(content: Content, schema: Schema, parseOptions: ParseOptions): Fragment {
  return toCellContent(Fragment.from(createNodeFromContent(content, schema, { parseOptions })));
}

function isSameRange(one: Range, other: Range): boolean {
  return one.from === other.from && one.to === other.to;
}
