/*
 * Draws the two bodies of a text file's window: the area to edit in and the preview. The area owns
 * its text; each change goes out to the editing object, and text comes back only when the store's
 * saved text changes. Then just the differing stretch is replaced, so that the caret keeps its
 * place. The preview is drawn afresh from the text it is handed.
 */
import Box from '@mui/material/Box';
import {
  type ClipboardEvent,
  type KeyboardEvent,
  type MouseEventHandler,
  useEffect,
  useRef,
  useState,
} from 'react';
import { inOneLine } from '../../../common/cutText';
import type { ExternalFile } from '../../../common/types/files/externalFile';
import { followPosition } from '../../editor/source/followPosition';
import { pressTab } from '../../editor/source/pressTab';
import { copiedFiles } from '../../markdown/paste/copiedFiles';
import { insertTextAtCursor } from '../../markdown/paste/insertTextAtCursor';
import { countNamedPictures } from '../../markdown/paste/pictures/saveNamedPictures';
import { findEdit } from '../../markdown/paste/place';
import { LazyMarkdownPreview } from '../../markdown/preview/LazyMarkdownPreview';
import { CODE_FONT } from '../../theme/codeFont';
import { notifyError } from '../../ui/notify/notify';
import { isImeComposing } from '../../utils/dom/isImeComposing';
import { TabAfterEscape } from '../../utils/dom/TabAfterEscape';
import type { ExternalFileEditing } from './ExternalFileEditing';
import { CONTENT_ID } from './textActions';

interface FileTextAreaProps {
  readonly editing: ExternalFileEditing;
  readonly isPlain: boolean;
  /**
   * When false, the area is hidden but stays mounted, because its text lives in the element and
   * would be lost with it.
   */
  readonly isShown: boolean;
  readonly onContextMenu: MouseEventHandler;
}

/** It keeps its text itself: React would copy all of a long file at each key. */
export function FileTextArea({ editing, isPlain, isShown, onContextMenu }: FileTextAreaProps) {
  // Held in state so that later renders pass the same default value; it is merely the starting
  // text.
  const [firstText] = useState(editing.state.editorText);
  // One instance for the life of the area, since it has to remember one key press until the next.
  // A key that it takes never reaches the indenting.
  const [wayOut] = useState(() => new TabAfterEscape());
  const area = useRef<HTMLTextAreaElement>(null);
  // An element that isn't displayed can't take the focus, so this waits until the area is shown.
  useEffect(() => {
    if (isShown) area.current?.focus();
  }, [isShown]);
  useEffect(
    () =>
      editing.store.subscribe(({ savedText, editorText }, former) => {
        // Typing leaves savedText alone and so ends here. After a save or a read it differs, and
        // the area is compared with the store's text.
        if (savedText !== former.savedText) followText(area.current, editorText);
      }),
    [editing],
  );
  return (
    <Box
      ref={area}
      component="textarea"
      aria-label="文件内容"
      spellCheck={false}
      defaultValue={firstText}
      onChange={({ target }) => editing.changeText(target.value)}
      onKeyDown={(event: KeyboardEvent<HTMLTextAreaElement>) => wayOut.takes(event) || indent(event)}
      onMouseDown={wayOut.forget}
      onBlur={wayOut.forget}
      onContextMenu={onContextMenu}
      onPaste={refuseFiles}
      sx={[areaSx, isPlain && PLAIN_FONT, !isShown && { display: 'none' }]}
    />
  );
}

/** Only what another program has changed: caret and place stay. What was typed before can't be undone any more. */
function followText(area: HTMLTextAreaElement | null, text: string): void {
  // After an ordinary save both texts are equal, and the area must not be touched.
  if (!area || area.value === text) return;
  const { value: before, selectionStart, selectionEnd, selectionDirection } = area;
  // The range is in the old text, and growth is the difference in length. For "abXcd" becoming
  // "abYYcd", from 2, to 3 and growth 1 replace "X" by text.slice(2, 4), "YY".
  const { from, to, growth } = findEdit(before, text);
  // setRangeText fires no input event, so the change isn't reported back as if the user had typed
  // it.
  area.setRangeText(text.slice(from, to + growth), from, to, 'preserve');
  // A caret within the change would become a selection of all of it, which the next letter replaces.
  const follow = (position: number) => followPosition(position, before, text);
  // The three values were read before the replacement, which moves the selection; each end is
  // mapped on its own, and the direction is kept for Shift with the arrow keys.
  area.setSelectionRange(follow(selectionStart), follow(selectionEnd), selectionDirection);
}

function indent(event: KeyboardEvent<HTMLTextAreaElement>): void {
  // Tab with a modifier other than Shift belongs to the system or the browser, and during
  // composition to the input method.
  if (event.key !== 'Tab' || event.metaKey || event.ctrlKey || event.altKey || isImeComposing(event)) return;
  event.preventDefault();
  const area = event.currentTarget;
  // The range is selected first, because the text goes in at the cursor and replaces what is
  // selected.
  pressTab(area, event.shiftKey, ({ start, end }, text) => {
    area.setSelectionRange(start, end);
    insertTextAtCursor(area, text);
  });
}

/** Pictures have no place beside a file that lies anywhere. */
function refuseFiles(event: ClipboardEvent): void {
  const names = copiedFiles(event.clipboardData).map(({ name }) => name);
  const pictures = countNamedPictures(event.clipboardData);
  // Files stop the paste as a whole. With pictures alone the browser still pastes the text that
  // came along, and the notice names only the pictures. With neither, the paste runs without a
  // notice.
  if (names.length > 0) event.preventDefault();
  else if (pictures > 0) names.push(`${pictures} 张图片`);
  else return;
  notifyError(
    `这里只能粘贴文字，没有粘贴：${inOneLine(names.join('、'))}。先「导入为笔记」，就能放入图片和文件`,
  );
}

interface FilePreviewProps {
  readonly file: ExternalFile;
  readonly text: string;
  readonly onContextMenu: MouseEventHandler;
}

/**
 * The id on the inner box is what selecting all looks up, so the selection covers the content
 * alone.
 */
export function FilePreview({ file, text, onContextMenu }: FilePreviewProps) {
  return (
    <Box onContextMenu={onContextMenu} sx={{ height: '100%', overflowY: 'auto', userSelect: 'text' }}>
      <Box id={CONTENT_ID} sx={columnSx}>
        {file.format === 'text' ? (
          <Box component="pre" sx={plainPreviewSx}>
            {text}
          </Box>
        ) : (
          <LazyMarkdownPreview
            content={text}
            baseFileUrl={file.fileUrl}
            showAudioTranscription={false}
            sx={pageSx}
          />
        )}
      </Box>
    </Box>
  );
}

/**
 * Width and margin are shared by the area and the preview, so that the text keeps its column when
 * the mode changes.
 */
const COLUMN_WIDTH = '860px';
const MARGIN = '32px';
const PLAIN_FONT = { fontFamily: CODE_FONT, fontSize: '13.5px' } as const;

/** The column is made by padding, so that the scroll bar stands at the window's edge, as in the preview. */
const areaSx = {
  display: 'block',
  boxSizing: 'border-box',
  width: '100%',
  height: '100%',
  padding: `28px max(${MARGIN}, (100% - ${COLUMN_WIDTH}) / 2 + ${MARGIN}) 48px`,
  border: 0,
  outline: 0,
  resize: 'none',
  color: 'text.primary',
  backgroundColor: 'transparent',
  fontFamily: 'inherit',
  fontSize: '15px',
  lineHeight: 1.8,
  '&:focus-visible': { outline: 0, boxShadow: 'none' },
} as const;

/**
 * In a window 1000px wide, the box gets 70px on each side and 32px of padding; the area reaches
 * the same 102px by padding alone.
 */
const columnSx = {
  boxSizing: 'border-box',
  maxWidth: COLUMN_WIDTH,
  margin: '0 auto',
  padding: `28px ${MARGIN} 48px`,
} as const;

/**
 * The outer box scrolls and the column sets the padding, so the page inside must add neither.
 */
const pageSx = { height: 'auto', padding: 0, overflow: 'visible' } as const;

const plainPreviewSx = {
  ...PLAIN_FONT,
  margin: 0,
  lineHeight: 1.8,
  whiteSpace: 'pre-wrap',
  overflowWrap: 'anywhere',
} as const;
