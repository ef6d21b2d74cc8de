import Box from '@mui/material/Box';
import {
  type ClipboardEvent,
  type DragEvent,
  type PointerEvent,
  type ReactNode,
  type SyntheticEvent,
  useEffect,
  useRef,
} from 'react';
import { holdsOnlyFiles } from '../markdown/paste/copiedFiles';
import { isImageFile } from '../markdown/paste/storeEach';
import { notifyError } from '../ui/notify/notify';
import type { Point } from '../utils/diagrams/elements/types';
import { focusCanvas } from './panels/componentParts';
import { endArrowMove } from './scene/arrowMoves';
import { findShapes } from './scene/boardClipboard';
import { closeLibrary, endFrameName } from './scene/hasNothingToCancel';
import { insertPage, loadReader, readClipboard } from './scene/insertPage';
import { insertPictures, type PictureBoard } from './scene/insertPictures';
import { pasteText } from './scene/pasteText';
import { redoByY } from './scene/redoKey';
import { chooseByKey, cutWholeFrames, deleteWholeFrames } from './scene/wholeFrames';

/** How the component passes shapes from its library to the board. Any page outside can offer the same. */
const SHAPES = 'application/vnd.excalidrawlib+json';

interface DropGuardProps {
  /** Nothing before the component is there, and where nobody can draw. */
  readonly getBoard: () => PictureBoard | undefined;
  readonly children: ReactNode;
}

/**
 * Goes around the drawing component. Although loading a scene is switched off, it would put a dropped one in the place of the
 * whole board, also one that hides in a picture, and forget the board's own pictures beyond undoing.
 */
export function DropGuard({ getBoard, children }: DropGuardProps) {
  const isOwnDrag = useRef(false);
  const pointer = useRef<Point>(undefined);
  /** Whether a line was being drawn at each of the last two presses. */
  const onLine = useRef<readonly boolean[]>([]);
  useEffect(() => void loadReader(), []);

  const drop = (event: DragEvent) => {
    const board = getBoard();
    const { files, types } = event.dataTransfer;
    const dropped = readClipboard(event.dataTransfer);
    const { pictures } = dropped;
    const isShape = !isOwnDrag.current && types.includes(SHAPES);
    const place = { x: event.clientX, y: event.clientY };
    if (files.length === 0 && !isShape) {
      // The window's own lists name what is dragged there by a plain text.
      if (!board || dropped.html === '' || isTextField(event.target)) return;
      take(event);
      if (event.target instanceof HTMLElement) focusCanvas(event.target);
      void insertPage(board, dropped, place);
      return;
    }
    take(event);
    if (isShape || pictures.length < files.length) notifyError('只能把图片拖入画布');
    if (!isShape && pictures.length > 0 && board) void insertPictures(board, pictures, place);
  };
  const paste = (event: ClipboardEvent) => {
    const board = getBoard();
    if (isTextField(event.target) || !board) return;
    const place = pointer.current && isCanvas(pointer.current) ? pointer.current : findMiddle(board);
    const clipboard = readClipboard(event.clipboardData);
    const { html, plain, pictures } = clipboard;
    const refused = holdsOnlyFiles(event.clipboardData) ? listOthers(event.clipboardData) : [];
    if (refused.length > 0) notifyError(`只能把图片放入画布，没有粘贴：${refused.join('、')}`);
    if (html === '' && plain === '' && pictures.length === 0) return;
    take(event);
    const shapes = findShapes(html);
    if (shapes) pasteText(shapes, place);
    else void insertPage(board, clipboard, place);
  };

  return (
    <Box
      sx={{ display: 'contents' }}
      onDragStartCapture={() => {
        isOwnDrag.current = true;
      }}
      onDragEndCapture={() => {
        isOwnDrag.current = false;
      }}
      onDropCapture={drop}
      onPasteCapture={paste}
      onClickCapture={(event) => {
        const board = getBoard();
        if (board) chooseByKey(event, board);
      }}
      onPointerMove={({ clientX, clientY }: PointerEvent) => {
        pointer.current = { x: clientX, y: clientY };
      }}
      onPointerLeave={() => {
        pointer.current = undefined;
      }}
      onPointerDownCapture={() => {
        const isLine = Boolean(getBoard()?.api.getAppState().multiElement);
        onLine.current = [...onLine.current.slice(-1), isLine];
      }}
      onPointerUp={({ button }: PointerEvent) => {
        // Of another button than the main one the component hears only the press, and what is selected would count as held.
        if (button !== 0) getBoard()?.api.updateScene({ appState: { cursorButton: 'up' } });
      }}
      onDoubleClickCapture={(event) => {
        // It has ended the line, and the component would also open a text on it.
        if (onLine.current.includes(true)) event.stopPropagation();
      }}
      onKeyDownCapture={(event) => {
        const board = getBoard();
        closeLibrary(event, board?.api);
        endFrameName(event, board?.api);
        if (!board) return;
        deleteWholeFrames(event, board);
        cutWholeFrames(event, board);
      }}
      onKeyDown={redoByY}
      onKeyUp={endArrowMove}
    >
      {children}
    </Box>
  );
}

function take(event: SyntheticEvent): void {
  event.preventDefault();
  event.stopPropagation();
}

function listOthers({ files }: DataTransfer): readonly string[] {
  return [...files].filter((file) => !isImageFile(file)).map(({ name }) => name);
}

function isCanvas({ x, y }: Point): boolean {
  return document.elementFromPoint(x, y) instanceof HTMLCanvasElement;
}

function findMiddle({ api }: PictureBoard): Point {
  const { offsetLeft, offsetTop, width, height } = api.getAppState();
  return { x: offsetLeft + width / 2, y: offsetTop + height / 2 };
}

function isTextField(target: EventTarget): boolean {
  return target instanceof Element && target.matches('input, textarea, [contenteditable]');
}
