/*
 * Edits the Markdown source of a note in a plain text area that React does not control. Typing
 * goes from the area into the store of `editing`, and other changes come back through a
 * subscription that writes to the area only if its text differs. Pastes and drops are turned into
 * Markdown first and inserted through `source`, which also carries out the key commands. A text
 * from outside passes through `HeldSource`, so it can wait while the user is writing.
 */
import Box from '@mui/material/Box';
import { styled } from '@mui/material/styles';
import {
  type ClipboardEvent,
  type DragEvent,
  type InputEvent,
  type KeyboardEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { unlinkTasks } from '../../../common/markdown/tasks';
import { translate } from '../../i18n/translate';
import { closeStep } from '../../markdown/history/textHistories';
import { caretAt } from '../../markdown/paste/caretAt';
import { dropToMarkdown } from '../../markdown/paste/dropToMarkdown';
import { isCopiedFile, listFiles, withOwnFiles } from '../../markdown/paste/ownFiles';
import { pasteToMarkdown } from '../../markdown/paste/pasteToMarkdown';
import { RemoteVersionBanner } from '../../richtext/editor/RemoteVersionBanner';
import { finishBeforeSaving } from '../../store/saving/saveBarrier';
import { hasLineAgain } from '../../store/todos/cutTodos';
import { EDITOR_READABLE_WIDTH, usePrefsStore } from '../../store/usePrefsStore';
import { NOTICE_ROOM } from '../../ui/notify/noticeRoom';
import { useError } from '../../ui/notify/useError';
import { scrollbarSx } from '../../ui/styles/scrollbars';
import { isImeComposing } from '../../utils/dom/isImeComposing';
import { TabAfterEscape } from '../../utils/dom/TabAfterEscape';
import { welcomeWriter } from '../note/earlyNoteWords';
import { isBrandNew } from '../note/editorState';
import type { NoteEditing } from '../note/NoteEditing';
import { resumeWriting } from '../note/writingPlace';
import { followCutLines } from './followCutLines';
import { followPosition } from './followPosition';
import { HeldSource } from './HeldSource';
import { isInCodeOrMath } from './isInCodeOrMath';
import { chooseQuickFont } from './quickFont';
import { readCopied } from './readCopied';
import type { SourceText } from './SourceText';
import { findMark, measureDepth } from './sourceDepth';

interface MarkdownSourceAreaProps {
  readonly editing: NoteEditing;
  readonly source: SourceText;
}

/** The Markdown source of the shown note. */
export function MarkdownSourceArea({ editing, source }: MarkdownSourceAreaProps) {
  const { area, held } = useShownText(editing, source);
  const isReadable = usePrefsStore(({ editorWidth }) => editorWidth === 'readable');
  const { showError } = useError();
  // A ref rather than state, as it is only read within drag events and needs no new drawing.
  const isOwnText = useRef(false);
  const [wayOut] = useState(() => new TabAfterEscape());

  const insert = async (text: Promise<string>, place: number | undefined, failure: string) => {
    // Taken before the first wait, so the place is the one at the time of the paste, even if the
    // user types on until the text is ready.
    const { selectionStart, selectionEnd } = area.current as HTMLTextAreaElement;
    const at =
      place === undefined ? { start: selectionStart, end: selectionEnd } : { start: place, end: place };
    try {
      const own = text.then((given) => withOwnFiles(given, isCopiedFile));
      // Awaited inside the `try`, so a failure of the conversion as well as of the insertion ends
      // up in the message below.
      await finishBeforeSaving(source.insertWhenReady(own, at));
    } catch (error) {
      console.error(`${failure}:`, error);
      showError(error, failure);
    }
  };

  const take = ({ currentTarget, nativeEvent }: InputEvent<HTMLTextAreaElement>) => {
    const { value } = currentTarget;
    chooseQuickFont(currentTarget, value);
    // The store still has the text from before this input. The call must therefore stay ahead of
    // `edit`, which replaces it.
    followCutLines(editing.store.getState().content, value, nativeEvent.inputType);
    held.noteTyping();
    // While an input method is composing, the second argument is false, and `endWord` follows at
    // the end of the composition.
    editing.edit({ content: value }, !nativeEvent.isComposing);
  };

  const paste = (event: ClipboardEvent<HTMLTextAreaElement>) => {
    // Separates the paste from what was typed just before, so that one undo does not take back
    // both.
    closeStep(editing.store.getState().noteId);
    const text = event.clipboardData.getData('text/plain');
    // The browser lays it out before it tells of the new text.
    const { value, selectionStart, selectionEnd } = event.currentTarget;
    chooseQuickFont(event.currentTarget, value + text);
    // The text area pastes it as it is.
    if (text && isInCodeOrMath(value, { start: selectionStart, end: selectionEnd })) return;
    const plain = unlinkLines(text, hasLineAgain);
    const formatted = readCopied(event.clipboardData) ?? pasteToMarkdown(event.clipboardData);
    const markdown =
      formatted?.then((pasted) => unlinkLines(pasted, hasLineAgain)) ??
      (plain === text && !listFiles(text).some(isCopiedFile) ? undefined : Promise.resolve(plain));
    // Nothing had to be converted, unlinked or copied, so the browser does the paste itself.
    if (!markdown) return;
    event.preventDefault();
    // Without a place the selection is replaced. The promise can be dropped because `insert`
    // handles its own failures.
    void insert(markdown, undefined, '粘贴失败');
  };

  const drop = (event: DragEvent<HTMLTextAreaElement>) => {
    event.stopPropagation();
    if (isOwnText.current) return; // The text area moves it.
    event.preventDefault();
    const place = caretAt(event.currentTarget, event.clientX, event.clientY);
    // The value of a text area has `\n` as its line end, while dragged text may bring `\r\n` or
    // `\r`.
    const text = event.dataTransfer.getData('text/plain').replace(/\r\n?/g, '\n');
    // Checked at the place of the drop, not at the caret. Without plain text, as with files, the
    // conversion is used.
    const isKept = text && isInCodeOrMath(event.currentTarget.value, { start: place, end: place });
    const dropped = isKept
      ? Promise.resolve(text)
      : (readCopied(event.dataTransfer) ?? dropToMarkdown(event.dataTransfer));
    void insert(dropped, place, '拖拽失败');
  };

  return (
    <Box sx={{ flex: 1, minWidth: 0, display: 'flex', flexDirection: 'column' }}>
      <RemoteVersionBanner sync={held} />
      <Source
        ref={area}
        isReadable={isReadable}
        aria-label={translate('common.startWritingMarkdown')}
        placeholder={translate('common.startWritingMarkdown')}
        spellCheck={false}
        data-zezar-scroll-source="true"
        data-own-file-drop="mixed"
        onInput={take}
        onCompositionEnd={editing.endWord}
        onKeyDown={(event) => wayOut.takes(event) || handleKey(event, source)}
        onMouseDown={wayOut.forget}
        onBlur={wayOut.forget}
        onCopy={copyTasks}
        onPaste={paste}
        onDragStart={() => {
          isOwnText.current = true;
        }}
        onDragEnd={() => {
          isOwnText.current = false;
        }}
        onDragOver={(event) => {
          event.stopPropagation();
          // Preventing the default tells the browser that the area accepts a drop. For its own
          // text the area's built-in moving is left alone.
          if (!isOwnText.current) event.preventDefault();
        }}
        onDrop={drop}
      />
    </Box>
  );
}

/** A line that is copied becomes a plain task, and one that is cut keeps its todo. */
function copyTasks(event: ClipboardEvent<HTMLTextAreaElement>): void {
  const { value, selectionStart, selectionEnd } = event.currentTarget;
  const selected = value.slice(selectionStart, selectionEnd);
  const plain = unlinkLines(selected);
  // Also true for an empty selection. The browser then copies as usual.
  if (plain === selected) return;
  event.preventDefault();
  event.clipboardData.setData('text/plain', plain);
}

/** A link by itself stays one. */
function unlinkLines(text: string, isCopy?: (reference: string) => boolean): string {
  return /^\[[^\n]*$/.test(text) ? text : unlinkTasks(text, isCopy);
}

/** The text area keeps its own text: drawing the page anew for each key would hold up who types. */
function useShownText(editing: NoteEditing, source: SourceText) {
  const area = useRef<HTMLTextAreaElement>(null);
  // Gets a function instead of the element, which does not exist yet at the first drawing.
  const [held] = useState(() => new HeldSource(editing, () => area.current));
  useLayoutEffect(() => held.mount(), [held]);
  useLayoutEffect(() => {
    const ownNoteId = editing.store.getState().noteId;
    // The last content taken from the store. Updates that change something else in the store end
    // at the comparison with it.
    let shown = '';
    const show = () => {
      const { noteId, content } = editing.store.getState();
      // Another note gets another text area.
      if (!area.current || noteId !== ownNoteId || content === shown || held.isHeldBack(content)) return;
      // Typed text is already in the area, and setting it again would move the caret.
      if (area.current.value !== content) replaceText(area.current, content);
      shown = content;
    };
    show();
    // Comes after `show`, so that `source` gets an area that already has the note's text.
    source.attach(area.current);
    const stop = editing.store.subscribe(show);
    if (area.current && ownNoteId !== null) {
      const place = { field: area.current, write: (words: string) => source.insertText(words) };
      // A note with earlier writing is resumed where it was left, while a brand-new one also hands
      // over a way to focus the area.
      if (!isBrandNew(editing.store.getState())) resumeWriting(ownNoteId, place);
      else welcomeWriter(ownNoteId, { ...place, focus: () => area.current?.focus() });
    }
    return () => {
      stop();
      source.attach(null);
    };
  }, [editing, source, held]);
  return { area, held };
}

/** The selection and the part in sight keep their places. */
function replaceText(area: HTMLTextAreaElement, text: string): void {
  const { value: before, selectionStart, selectionEnd, selectionDirection } = area;
  // An empty area has no selection or scroll position worth keeping.
  if (before === '') {
    chooseQuickFont(area, text);
    area.value = text;
    return;
  }
  const { scrollTop } = area;
  const mark = findMark(area);
  // Measured while the old text is still there, as the new one is compared with it below.
  const depth = measureDepth(area, mark);
  chooseQuickFont(area, text);
  area.value = text;
  // Compares with `area.value` instead of `text`, because the area may have changed the line ends
  // and thereby the positions.
  const follow = (position: number) => followPosition(position, before, area.value);
  area.setSelectionRange(follow(selectionStart), follow(selectionEnd), selectionDirection);
  // If the mark was 300px deep and is 348px deep in the new text, a `scrollTop` of 200 becomes
  // 248, and the mark stays at the same height on the screen.
  area.scrollTop = scrollTop + measureDepth(area, follow(mark)) - depth;
}

function handleKey(event: KeyboardEvent<HTMLTextAreaElement>, source: SourceText): void {
  // During a composition keys such as Backspace belong to the input method's unfinished word.
  if (isImeComposing(event)) return;
  if (runKey(event, source)) event.preventDefault();
}

/** Answers whether the key is dealt with. */
function runKey({ key, ctrlKey, metaKey, altKey, shiftKey }: KeyboardEvent, source: SourceText): boolean {
  const isUndo = key.toLowerCase() === 'z';
  if ((ctrlKey || metaKey) && !altKey && (isUndo || key.toLowerCase() === 'y')) {
    // Ctrl+Z undoes, and both Ctrl+Shift+Z and Ctrl+Y redo. The browser's own undo must not run as
    // well, because the history is kept outside the area.
    source.takeStep(isUndo && !shiftKey ? 'undo' : 'redo');
    return true;
  }
  // If no image was deleted, the answer is false and the browser deletes as usual.
  if (key === 'Backspace' || key === 'Delete') return source.deleteImage(key);
  if (key === 'Tab' && !ctrlKey && !altKey) {
    source.indent(shiftKey);
    return true;
  }
  // Ctrl with Alt is left alone, since some keyboards report AltGr that way when typing a
  // character.
  if (!ctrlKey || altKey || shiftKey) return false;
  if (key.toLowerCase() === 'b') source.insertMarkdown('**', '**', '粗体文本');
  else if (key.toLowerCase() === 'i') source.insertMarkdown('*', '*', '斜体文本');
  else return false;
  return true;
}

/**
 * `isReadable` only chooses the padding and is kept off the DOM element. `paddingBottom` must stay
 * below `padding`, whose shorthand would otherwise reset it.
 */
const Source = styled('textarea', { shouldForwardProp: (name) => name !== 'isReadable' })<{
  readonly isReadable: boolean;
}>(({ theme, isReadable }) => ({
  ...scrollbarSx,
  flex: 1,
  minHeight: 0,
  width: '100%',
  padding: isReadable ? `16px max(16px, calc((100% - ${EDITOR_READABLE_WIDTH}) / 2))` : '16px',
  paddingBottom: NOTICE_ROOM,
  scrollPaddingBottom: NOTICE_ROOM,
  border: 0,
  outline: 0,
  resize: 'none',
  background: 'transparent',
  color: theme.palette.text.primary,
  font: 'inherit',
  fontSize: 'var(--zezar-editor-font-size, 1rem)',
  lineHeight: 1.6,
  overflowWrap: 'anywhere',
  whiteSpace: 'pre-wrap',
  '&::placeholder': { color: theme.palette.text.disabled },
}));
