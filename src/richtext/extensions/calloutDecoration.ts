import { Extension, type Range } from '@tiptap/core';
import type { Node, ResolvedPos } from '@tiptap/pm/model';
import {
  type EditorState,
  Plugin,
  PluginKey,
  Selection,
  TextSelection,
  type Transaction,
} from '@tiptap/pm/state';
import { Mapping } from '@tiptap/pm/transform';
import { Decoration, type DecorationSet, type EditorView } from '@tiptap/pm/view';
import { CALLOUT_LOOKS, type CalloutLook } from '../../markdown/dialect/calloutTypes';
import { makeElement } from '../../markdown/preview/makeElement';
import { blockDecorations } from './blockDecorations';

const key = new PluginKey<DecorationSet>('calloutDecoration');

/** Shows a quote that begins with `[!type]` as a titled box. The tag stays in the text, out of sight. */
export const calloutDecoration = Extension.create({
  name: 'calloutDecoration',

  addProseMirrorPlugins: () => [
    new Plugin({
      key,
      state: blockDecorations('blockquote', decorateQuote),
      props: {
        decorations: (state) => key.getState(state),
        handleDOMEvents: {
          cut: selectTag,
          keydown: (view, press) => {
            if (/^(?:Backspace|Delete)$/.test(press.key)) selectTag(view);
          },
        },
      },
      appendTransaction: (changes, before, state) => {
        const isMeant = changes.some((change) => change.getMeta(key));
        const isSame =
          !state.selection.empty && state.doc === before.doc && state.selection.eq(before.selection);
        return keepTag(changes, before, state) ?? (isMeant || isSame ? null : leaveTag(state));
      },
    }),
  ],

  addKeyboardShortcuts: () => ({
    // The tag goes as a whole, and a plain quote is left. A line below goes to the one above.
    Backspace: ({ editor }) => {
      const { $from } = editor.state.selection;
      if (isBehindTag(editor.state))
        return editor.commands.deleteRange({ from: $from.start(), to: $from.pos });
      return (
        isWithinQuote(editor.state) &&
        editor.commands.first(({ commands }) => [
          () => commands.joinTextblockBackward(),
          () => commands.selectNodeBackward(),
        ])
      );
    },
    // Only the last line leaves the quote. Any other would part it.
    Enter: ({ editor }) =>
      editor.state.selection.$from.parent.content.size === 0 &&
      isWithinQuote(editor.state) &&
      editor.commands.splitBlock(),
    // Without its first line it would be none. The caret goes into it, as into a table.
    Delete: ({ editor: { state, view } }) => {
      const { empty, $from } = state.selection;
      const isAtEnd = empty && $from.parentOffset > 0 && $from.parentOffset === $from.parent.content.size;
      const next = isAtEnd && Selection.findFrom(state.doc.resolve($from.after()), 1);
      const hidden = next ? hiddenLength(next.$from) : 0;
      if (!next || hidden === 0) return false;
      view.dispatch(
        state.tr.setSelection(TextSelection.create(state.doc, next.from + hidden)).scrollIntoView(),
      );
      return true;
    },
    ArrowLeft: ({ editor: { state, view } }) => {
      if (!isBehindTag(state)) return false;
      const before = Selection.findFrom(state.doc.resolve(state.selection.$from.before()), -1);
      if (before) view.dispatch(state.tr.setSelection(before).scrollIntoView());
      return true;
    },
  }),
});

export function buildCalloutHeader(type: string, { icon, color, label }: CalloutLook): HTMLElement {
  const badge = makeElement('span', { className: 'callout-icon' }, icon);
  badge.style.backgroundColor = `${color}1f`;
  const className = `callout-header callout-${type}-header`;
  const header = makeElement('div', { className, contentEditable: 'false' }, badge, label);
  header.dataset.calloutHeader = type;
  header.style.color = color;
  return header;
}

interface CalloutTag {
  readonly type: string;
  readonly look: CalloutLook;
  /** With what says that it can be folded, and the blank or line break behind it. */
  readonly length: number;
}

export function readCalloutTag({ firstChild: block }: Node): CalloutTag | undefined {
  if (!block?.isTextblock || block.type.spec.code) return undefined;
  const [tag, word = '', blank] = /^\[!(\w+)\](?:[-+](?!\S))?( )?/.exec(block.firstChild?.text ?? '') ?? [];
  const type = word.toLowerCase();
  const look = CALLOUT_LOOKS.get(type);
  if (!tag || !look) return undefined;
  const endsLine = !blank && block.nodeAt(tag.length)?.type.name === 'hardBreak';
  return { type, look, length: tag.length + Number(endsLine) };
}

function decorateQuote(quote: Node, position: number): Decoration[] {
  const tag = readCalloutTag(quote);
  if (!tag) return [];
  const { type, look, length } = tag;
  const start = position + 2;
  const decorations = [
    Decoration.node(position, position + quote.nodeSize, {
      class: `callout-block callout-${type}`,
      'data-callout-type': type,
      style: `border: 1px solid ${look.color}33; background: ${look.color}0f; border-radius: 12px; font-style: normal; color: inherit`,
    }),
    Decoration.widget(position + 1, () => buildCalloutHeader(type, look), {
      side: -1,
      ignoreSelection: true,
      key: `callout-header-${type}`,
    }),
    Decoration.inline(start, start + length, {
      nodeName: 'span',
      class: 'callout-source-tag',
      'aria-hidden': 'true',
    }),
  ];
  // In a line of nothing but hidden text the browser has no place for the caret.
  const caretPlace = Decoration.widget(start + length, () => makeElement('span'), {
    side: -1,
    key: 'callout-start',
  });
  return [...decorations, caretPlace];
}

/** How much is out of sight at the start of the block that holds a position. */
export function hiddenLength($at: ResolvedPos): number {
  const opensQuote = $at.depth > 1 && $at.node(-1).type.name === 'blockquote' && $at.index(-1) === 0;
  return (opensQuote && readCalloutTag($at.node(-1))?.length) || 0;
}

function isBehindTag({ selection: { empty, $from } }: EditorState): boolean {
  return empty && $from.parentOffset > 0 && $from.parentOffset === hiddenLength($from);
}

/** At the start of a line of a quote below the first one. An empty last line is about to leave it. */
function isWithinQuote({ selection: { empty, $from } }: EditorState): boolean {
  const quote = $from.depth > 1 ? $from.node(-1) : undefined;
  const isAtStart = empty && $from.parentOffset === 0 && quote?.type.name === 'blockquote';
  const isLeaving = $from.parent.content.size === 0 && $from.indexAfter(-1) === quote?.childCount;
  return isAtStart && $from.index(-1) > 0 && !isLeaving;
}

/** What stays of a callout when the lines above it are deleted together with its first words is still one. */
function keepTag(
  changes: readonly Transaction[],
  { selection }: EditorState,
  { doc, tr, schema }: EditorState,
) {
  const { $from, $to } = selection;
  const depth = $from.sharedDepth($to.pos) + 1;
  const quote = depth < $to.depth ? $to.node(depth) : undefined;
  const tag = quote?.type.name === 'blockquote' && readCalloutTag(quote);
  if (!tag || !changes.some(({ docChanged }) => docChanged)) return null;
  const change = new Mapping(changes.flatMap(({ mapping }) => mapping.maps));
  const end = change.mapResult($to.after(depth));
  const rest = doc.resolve(end.pos).nodeBefore;
  const isCut = change.mapResult($to.start(depth) + 1).deletedAcross && !end.deletedBefore;
  if (!isCut || rest?.type !== quote.type || readCalloutTag(rest)) return null;
  const start = end.pos - rest.nodeSize + 1;
  const words = quote.child(0).content.cut(0, tag.length);
  return rest.firstChild?.type.name === 'paragraph'
    ? tr.insert(start + 1, words)
    : tr.insert(start, schema.node('paragraph', null, words));
}

/**
 * Who deletes all of a callout and what follows it means the tag, too. Otherwise the next line would come into the box. Who deletes
 * whole lines above one means nothing of it.
 */
export function selectTag({ state: { doc, selection, tr }, dispatch }: EditorView): void {
  const { from, to } = findMeant(selection);
  if (from < selection.from || to < selection.to)
    dispatch(tr.setSelection(TextSelection.create(doc, from, to)).setMeta(key, true));
}

export function findMeant({ $from, $to, from, to }: Selection): Range {
  const isWhole = $from.parentOffset > 0 && $from.parentOffset === hiddenLength($from) && to > $from.end(-1);
  const start = isWhole ? $from.start() : from;
  const isAbove = start === $from.start() && !$from.sameParent($to) && $to.parentOffset === hiddenLength($to);
  return { from: start, to: isAbove ? $to.start() : to };
}

/** A key in front of the tag or inside it would break it, and who selects the line means its words. */
function leaveTag({ selection, doc, tr }: EditorState) {
  const { $from, $to, $anchor, $head } = selection;
  if (!(selection instanceof TextSelection)) return null;
  const isWhole = $from.parentOffset === 0 && $to.pos > $from.end(-1);
  const leave = ($at: ResolvedPos) =>
    isWhole && $at.pos === $from.pos ? $at.pos : Math.max($at.pos, $at.start() + hiddenLength($at));
  const [anchor, head] = [leave($anchor), leave($head)];
  const isSame = anchor === $anchor.pos && head === $head.pos;
  return isSame ? null : tr.setSelection(TextSelection.create(doc, anchor, head));
}
