// Types only: the toolbar is there long before the rich-text editor is loaded.
import type { ChainedCommands, Editor } from '@tiptap/core';
import { requestLinkEdit } from '../../api/requestLinkEdit';
import { TEXT_COLORS } from './textColors';

/** The marker of the one command that has no Markdown. */
export const CLEAR_FORMAT = '__clearFormat__';

export const MARKER_COMMANDS: ReadonlyMap<string, (chain: ChainedCommands) => ChainedCommands> = new Map([
  ['**', (chain) => chain.toggleBold()],
  ['*', (chain) => chain.toggleItalic()],
  ['~~', (chain) => chain.toggleStrike()],
  ['`', (chain) => chain.toggleCode()],
  ['==', (chain) => chain.toggleHighlight()],
  ['- ', (chain) => chain.toggleBulletList()],
  ['1. ', (chain) => chain.toggleOrderedList()],
  ['> ', (chain) => chain.toggleBlockquote()],
  ['- [ ] ', (chain) => ('toggleTaskList' in chain ? chain.toggleTaskList() : chain)],
]);

export const HEADING_LEVELS = [1, 2, 3, 4, 5, 6] as const;

/** Does in the rich-text editor what writing `marker` and `suffix` around the selection does in the source. */
export function applyFormatAction(
  editor: Editor,
  marker: string,
  suffix = '',
  placeholder = '',
  getSelectedText = () => readSelectedText(editor),
): boolean {
  if (marker === '[' && suffix === '](url)') {
    // The text isn't focused first: that comes a frame later, and would take the focus from the dialog.
    requestLinkEdit(editor);
    return true;
  }
  const selected = isOnlyWords(editor) ? getSelectedText() : '';
  const text = selected || placeholder;
  const chain = editor.chain().focus();
  const known =
    format(chain, marker, suffix) ??
    insertNode(chain, marker, selected, text) ??
    insertAround(editor, chain, { marker, suffix, selected, text });
  const asText = () =>
    chain.insertContentAt(editor.state.selection.from, textNode(marker + (placeholder || '文本') + suffix));
  return (known ?? asText()).run();
}

export function readSelectedText({ state }: Editor): string {
  const { from, to } = state.selection;
  return state.doc.textBetween(from, to, ' ', ({ attrs }) => (attrs.latex ? `$${attrs.latex}$` : ' '));
}

/** A formula or a title takes the place of words in one line. More than that, it would swallow. */
export function isOnlyWords({ state: { selection, doc } }: Editor): boolean {
  const { $from, $to, from, to } = selection;
  let isWords = $from.parent.isTextblock && $from.sameParent($to);
  doc.nodesBetween(from, to, ({ isInline, isText, marks }) => {
    isWords &&= !isInline || (isText && !marks.some(({ type }) => /link$/i.test(type.name)));
  });
  return isWords;
}

function format(chain: ChainedCommands, marker: string, suffix: string): ChainedCommands | undefined {
  const toggle = MARKER_COMMANDS.get(marker);
  if (toggle && (suffix === '' || suffix === marker)) return toggle(chain);
  const level = HEADING_LEVELS.find((count) => marker === `${'#'.repeat(count)} `);
  if (level) return chain.toggleHeading({ level });
  if (marker === '') return chain.setParagraph();
  if (marker.startsWith('```')) return chain.toggleCodeBlock();
  if (marker === CLEAR_FORMAT) return chain.clearFormat();
  if (!/^@.*\{$/.test(marker) || suffix !== '}') return undefined;
  const color = TEXT_COLORS.find(({ name }) => name === marker.slice(1, -1));
  return chain.setMark('textColor', { color: color?.value ?? '#ef4444' });
}

function insertNode(
  chain: ChainedCommands,
  marker: string,
  selected: string,
  text: string,
): ChainedCommands | undefined {
  // Pictures first: their names may hold whatever tells of a table or a divider.
  if (marker.startsWith('![')) {
    const [, alt = '', src = ''] = /^!\[(.*?)\]\((.*)\)$/.exec(marker.trim()) ?? [];
    return chain
      .goBehindSelection()
      .insertContent({ type: 'image', attrs: { src, alt } })
      .leaveSelectedBlock();
  }
  if (marker === '$' || marker === '\n$$\n') {
    const type = marker === '$' ? 'inlineMath' : 'blockMath';
    const place = selected ? chain : chain.goBehindSelection();
    return place.insertContent({ type, attrs: { latex: text || 'E = mc^2' } }).leaveSelectedBlock();
  }
  if (!marker.includes('---')) return undefined;
  return marker.includes('|') ? insertTable(chain) : insertDivider(chain);
}

export function insertTable(chain: ChainedCommands): ChainedCommands {
  return chain.goBehindSelection().leaveTable().insertTable({ rows: 3, cols: 3, withHeaderRow: true });
}

/** The framework's own command would leave the caret in the text below. */
export function insertDivider(chain: ChainedCommands): ChainedCommands {
  return chain
    .goBehindSelection()
    .leaveTable()
    .insertContent({ type: 'horizontalRule' })
    .leaveSelectedBlock();
}

interface Wrapping {
  readonly marker: string;
  readonly suffix: string;
  readonly selected: string;
  /** The selected text, or the placeholder. */
  readonly text: string;
}

function insertAround(
  editor: Editor,
  chain: ChainedCommands,
  { marker, suffix, selected, text }: Wrapping,
): ChainedCommands | undefined {
  if (marker.startsWith('> [!')) {
    const type = /^> \[!(\w+)/.exec(marker)?.[1] ?? 'note';
    return chain.wrapInCallout(type, '内容');
  }
  if (marker.startsWith(':::')) {
    const quote = chain.setBlockquote();
    return editor.state.selection.empty ? quote.insertContent(textNode(text || '内容')) : quote;
  }
  if (marker !== '[[' || suffix !== ']]') return undefined;
  if (selected) return chain.insertContent(textNode(`[[${selected}]]`));
  const { $to } = editor.state.selection;
  // The brackets alone open the list of titles. The second press of a double click finds them there.
  const isOpen = $to.parent.textBetween(0, $to.parentOffset, '', ' ').endsWith('[[');
  return isOpen ? chain : chain.goBehindSelection().insertContent(textNode('[['));
}

/** A bare string would be read as HTML. */
function textNode(text: string) {
  return { type: 'text', text };
}
