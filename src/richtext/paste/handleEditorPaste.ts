import { type Editor, Extension } from '@tiptap/core';
import { Fragment, type Node, type ResolvedPos, Slice } from '@tiptap/pm/model';
import { type EditorState, Plugin, type Selection, type Transaction } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import { isCodeStyledHtml } from '../../markdown/paste/html/isCodeStyledHtml';
import { isCopiedFromEditor } from '../../markdown/paste/html/ownMarkup';
import { readHtml } from '../../markdown/paste/html/readHtml';
import { findOnlyTextblock } from '../bridge/clipboardMarkdown';
import { leaveInserted } from '../editor/leaveInserted';
import { renewCaret } from '../editor/renewCaret';
import { beginPaste } from '../editor/writeBehindBlocks';
import { hiddenLength } from '../extensions/calloutDecoration';
import { isInCode } from '../extensions/isInCode';
import { completeTables } from '../schema/completeTable';
import { uploadsOf } from '../uploads/Uploads';
import { readCutEnds, WHOLE_LINES } from './cutEnds';
import { detectPastedLink } from './detectPastedLink';
import { fitIntoCell } from './fitIntoCell';
import { insertLines } from './insertLines';
import { dispatchPaste, insertPastedText, isOnWords } from './insertPastedText';
import { leaveMadeQuotes, leaveOwnQuote } from './leaveQuotes';
import { liftItems } from './liftItems';
import { keepCutCells, pasteCells } from './pasteCells';
import { hasInlineImages, pasteInlineImages } from './pasteInlineImages';
import { dropLines, pasteLines } from './pasteLines';
import { pasteMarkdown } from './pasteMarkdown';
import { normalizeLineEndings } from './pasteParser';
import { pasteSingleCell } from './pasteSingleCell';
import { putBackCut, rememberCut } from './putBackCut';
import { type Clipboard, readClipboard } from './readClipboard';
import { sanitizePastedHtml } from './sanitizePastedHtml';
import { scoreMarkdownLikelihood } from './scoreMarkdownLikelihood';

/** Whole lines are copied up to the start of the next one. */
const ENDS_WITH_LINE = /(?:<br[^>]*>|<p[^>]*>)<\/p>(?:<\/\w+>)*$/;

export const editorPaste = Extension.create({
  name: 'editorPaste',
  priority: 1100,
  addProseMirrorPlugins() {
    let isPlain = false;
    let cutEnds = WHOLE_LINES;
    let isOwn = false;
    let dropPlace: ResolvedPos | undefined;
    const plugin = new Plugin({
      props: {
        handleDOMEvents: {
          drop: (view, { clientX: left, clientY: top }) => {
            const position = view.posAtCoords({ left, top })?.pos;
            dropPlace = position === undefined ? undefined : view.state.doc.resolve(position);
            // The view reads what was dropped in this same task.
            queueMicrotask(() => {
              dropPlace = undefined;
            });
          },
        },
        transformCopied: (slice, { state }) =>
          leaveBlockBelow(takeTagAlong(takeOutWords(slice, state), state), state),
        transformPastedHTML: (html) => {
          cutEnds = readCutEnds(html);
          isOwn = isCopiedFromEditor(html);
          return sanitizePastedHtml(html);
        },
        // A paste event doesn't tell of Shift. The view has followed the key, and says so just before.
        transformPasted: (slice, view, plain) => {
          isPlain = plain;
          const { $from, $to } = dropPlace ? { $from: dropPlace, $to: dropPlace } : view.state.selection;
          const read =
            isOwn || view.dragging ? leaveOwnQuote(slice, $from, $to) : leaveMadeQuotes(slice, $from);
          const { content, openStart, openEnd } = fitIntoCell(joinWords(liftItems(read), $from, $to), $from);
          return new Slice(completeTables(content, openStart, openEnd), openStart, openEnd);
        },
        handlePaste: (view, event, slice) =>
          // Into code all is pasted plain. The same words of a page can have other forms.
          ((isInCode(view.state) || (isOwn && !isPlain)) && putBackCut(view, slice)) ||
          handleEditorPaste(this.editor, event, isPlain) ||
          linkSelectedWords(view, slice) ||
          pasteSingleCell(view, slice) ||
          pasteCells(view, event, slice) ||
          pasteLines(view, slice, cutEnds),
        handleDrop: (view, { dataTransfer, clientX: left, clientY: top }, slice, isMove) => {
          const html = view.dragging || !dataTransfer ? '' : readHtml(dataTransfer);
          const position = view.posAtCoords({ left, top })?.pos;
          if (takeInlineImages(this.editor, html, position)) return true;
          return position !== undefined && dropLines(view, slice, position, isMove);
        },
      },
      view: () => ({ update: renewCaret }),
      appendTransaction: (causes, before, state) => {
        const change = causes.find((cause) => isPutIn(cause, this.editor.view));
        if (!change) return keepCutCells(causes, before, state);
        const { tr } = state;
        leaveInserted(tr, change.mapping);
        return tr;
      },
    });
    return [plugin, rememberCut()];
  },
});

/** A word out of a heading or a list is a word. Only whole ones bring their form along. */
function takeOutWords(slice: Slice, { selection: { $from } }: EditorState): Slice {
  const block = findOnlyTextblock(slice);
  const isWhole = block?.content.size === $from.parent.content.size;
  return !block || isWhole || block.type.spec.code ? slice : withoutForm(block);
}

/** A callout that is copied from its first word on stays one. Its tag is out of sight, and was not selected. */
function takeTagAlong(slice: Slice, { selection: { $from, $to } }: EditorState): Slice {
  const hidden = hiddenLength($from);
  if (slice.openStart === 0 || $from.sameParent($to) || hidden === 0 || $from.parentOffset !== hidden)
    return slice;
  const tag = $from.parent.content.cut(0, hidden);
  const addTag = (content: Fragment): Fragment => {
    const first = content.firstChild;
    if (!first) return content;
    return content.replaceChild(
      0,
      first.copy(first.isTextblock ? tag.append(first.content) : addTag(first.content)),
    );
  };
  return new Slice(addTag(slice.content), slice.openStart, slice.openEnd);
}

/** Of a block at whose first word the selection ends nothing is meant: an empty line is copied. */
function leaveBlockBelow(slice: Slice, { schema, selection: { $to } }: EditorState): Slice {
  const { content, openStart, openEnd } = slice;
  const isMeant = openEnd === 0 || $to.pos - hiddenLength($to) >= $to.start(1) + $to.depth;
  const line = schema.nodes.paragraph?.create();
  if (isMeant || !line || content.childCount < 2) return slice;
  return new Slice(content.replaceChild(content.childCount - 1, line), openStart, 1);
}

/** Nor do these, where they go among the words of another line. A todo goes on having one, and so do several lines of code. */
function joinWords(slice: Slice, $from: ResolvedPos, $to: ResolvedPos): Slice {
  const isAmongWords =
    $from.parent.isTextblock && ($from.parentOffset > 0 || $to.parentOffset < $to.parent.content.size);
  const block = isAmongWords ? findOnlyTextblock(slice) : undefined;
  const words = block && withoutLastBreak(block);
  // A whole line of code stays one above the line at whose start it is put, and below the one at whose end.
  const isAtEdge =
    $from.parentOffset <= hiddenLength($from) || $from.parentOffset === $from.parent.content.size;
  const isLine = words !== block && isAtEdge;
  if (!words || isLine || (words.type.spec.code && words.textContent.includes('\n'))) return slice;
  let isTodo = false;
  slice.content.descendants(({ attrs }) => {
    isTodo ||= Boolean(attrs.todoRef);
  });
  return isTodo ? slice : withoutForm(words);
}

function withoutLastBreak(block: Node): Node {
  const endsWithBreak = block.type.spec.code && block.textContent.endsWith('\n');
  return endsWithBreak ? block.cut(0, block.content.size - 1) : block;
}

function withoutForm({ type, content }: Node): Slice {
  const words = type.schema.node('paragraph', null, content);
  return new Slice(Fragment.from(words), 1, 1);
}

/** Decides how the clipboard's content goes into the text. False leaves it to the editor's own way with HTML. */
export function handleEditorPaste(editor: Editor, event: ClipboardEvent, isPlain = false): boolean {
  if (!event.clipboardData) return false;
  const clipboard = readClipboard(event.clipboardData);
  const { text, html, image, files } = clipboard;
  const { view } = editor;
  beginPaste(view);
  if (files.length > 0 && !(isPlain && text)) {
    void uploadsOf(editor).saveFiles(files);
    return true;
  }
  // What was copied here keeps its target as it stands, and a word with a dot stays a word.
  const isLink = !isCopiedFromEditor(html) && detectPastedLink(text) !== null;
  const isCode = view.state.selection.$from.parent.type.spec.code;
  if (isCode && isCopiedFromEditor(html) && ENDS_WITH_LINE.test(html))
    return insertPastedText(view, addLineEnd(view.state.selection, text));
  if (text && (isPlain || isLink)) return insertPastedText(view, text, { plain: isPlain });

  if (image && isOnlyTemporaryImage(clipboard)) void uploadsOf(editor).saveFiles([image]);
  else if (image) return takeInlineImages(editor, html);
  else if (text && !isInCode(view.state) && isMarkdownLike(clipboard)) pasteMarkdown(editor, text);
  else if (isSeveralLines(text) && isCodeStyledHtml(html)) pasteCode(view, text);
  else if (text && (html.trim() === '' || isCodeStyledHtml(html))) insertPastedText(view, text);
  else return takeInlineImages(editor, html);
  return true;
}

/** They would run into the line of code at which they are put. */
function addLineEnd({ $from: { parent, parentOffset }, $to }: Selection, text: string): string {
  const [before, behind] = [
    parent.textContent.slice(0, parentOffset),
    parent.textContent.slice($to.parentOffset),
  ];
  const isBehindLine = /[^\n]$/.test(before) && /^(?:\n|$)/.test(behind);
  if (text.endsWith('\n') || !(before + behind)) return text;
  return isBehindLine ? `\n${text}` : `${text}\n`;
}

/** For an address that was copied in a note, where its text on the clipboard may be the source of a link. */
function linkSelectedWords(view: EditorView, { content }: Slice): boolean {
  const words = content.textBetween(0, content.size);
  const link = words.startsWith('[') ? null : detectPastedLink(words);
  return Boolean(link?.isCertain) && isOnWords(view.state.selection) && insertPastedText(view, words);
}

/** Whether the editor itself has pasted this, or it was dropped here. What was only moved stays selected as it was. */
function isPutIn(change: Transaction, { dragging }: EditorView): boolean {
  const event: unknown = change.getMeta('uiEvent');
  return event === 'paste' || (event === 'drop' && !dragging);
}

/** The address that such HTML names dies with the page or the program it came from. The file is all there is. */
function isOnlyTemporaryImage({ text, html }: Clipboard): boolean {
  return text.trim() === '' && /\ssrc=["']?(?:blob|file):/i.test(html);
}

function isMarkdownLike({ text, html, codeMode }: Clipboard): boolean {
  if (codeMode) return codeMode === 'markdown';
  return (html.trim() === '' || isCodeStyledHtml(html)) && scoreMarkdownLikelihood(text);
}

/** A word or a line of code goes on in the sentence. */
function isSeveralLines(text: string): boolean {
  return /[\r\n]/.test(text.trim());
}

function pasteCode(view: EditorView, text: string): void {
  const { state } = view;
  if (isInCode(state)) {
    insertPastedText(view, text);
    return;
  }
  const code = normalizeLineEndings(text).replace(/(?<!\n)\n+$/, '');
  const block = state.schema.node('codeBlock', null, code ? state.schema.text(code) : []);
  const { tr } = state;
  insertLines(tr, new Slice(Fragment.from(block), 0, 0), WHOLE_LINES);
  dispatchPaste(view, tr);
}

function takeInlineImages(editor: Editor, html: string, position?: number): boolean {
  const isTaken = hasInlineImages(html);
  if (isTaken) pasteInlineImages(editor, html, position);
  return isTaken;
}
