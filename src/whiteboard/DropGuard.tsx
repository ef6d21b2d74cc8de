import Box from '@mui/material/Box';
import {
  type ClipboardEvent,
  type DragEvent,
  type PointerEvent,
  type ReactNode,
  type RefObject,
  type SyntheticEvent,
  useRef,
} from 'react';
import { notifyError } from '../ui/notify/notify';
import type { Point } from '../utils/diagrams/elements/types';
import { endArrowMove } from './scene/arrowMoves';
import { findShapes } from './scene/boardClipboard';
import type { DrawingApi } from './scene/componentScene';
import { findNotePictures, readNotePicture } from './scene/notePictures';
import { redoByY } from './scene/redoKey';

/** How the component passes shapes from its library to the board. Any page outside can offer the same. */
const SHAPES = 'application/vnd.excalidrawlib+json';

interface DropGuardProps {
  readonly api: RefObject<DrawingApi | undefined>;
  /** Pictures are dropped or pasted, there in the window. */
  readonly onPictures: (pictures: readonly File[], place: Point | undefined) => void;
  readonly children: ReactNode;
}

/**
 * Goes around the drawing component. Although loading a scene is switched off, it would put a dropped one in the place of the
 * whole board, also one that hides in a picture, and forget the board's own pictures beyond undoing.
 */
export function DropGuard({ api, onPictures, children }: DropGuardProps) {
  const isOwnDrag = useRef(false);
  const pointer = useRef<Point>(undefined);
  /** Whether a line was being drawn at each of the last two presses. */
  const onLine = useRef<readonly boolean[]>([]);

  const drop = (event: DragEvent) => {
    const files = [...event.dataTransfer.files];
    const pictures = files.filter(isPicture);
    const isShape = !isOwnDrag.current && event.dataTransfer.types.includes(SHAPES);
    const place = { x: event.clientX, y: event.clientY };
    if (files.length === 0 && !isShape) return takeNotePictures(event, event.dataTransfer, place);
    event.preventDefault();
    event.stopPropagation();
    if (isShape || pictures.length < files.length) notifyError('只能把图片拖入画布');
    if (!isShape && pictures.length > 0) onPictures(pictures, place);
  };
  const takeNotePictures = (event: SyntheticEvent, data: DataTransfer, place: Point | undefined) => {
    const addresses = findNotePictures(data.getData('text/html'));
    if (addresses.length === 0) return;
    event.preventDefault();
    event.stopPropagation();
    Promise.all(addresses.map(readNotePicture)).then(
      (pictures) => onPictures(pictures, place),
      () => notifyError('无法读取这张图片'),
    );
  };
  const paste = (event: ClipboardEvent) => {
    if (isTextField(event.target)) return;
    const shapes = findShapes(event.clipboardData.getData('text/html'));
    if (shapes) return void pasteText(event, shapes);
    const pictures = [...event.clipboardData.files].filter(isPicture);
    // Cells of a spreadsheet and words come with a picture of themselves. The component knows which of them it wants.
    const isWritten = event.clipboardData.getData('text/plain') !== '' && pictures.length === 1;
    if (pictures.length === 0) return takeNotePictures(event, event.clipboardData, pointer.current);
    if (isWritten) return;
    event.preventDefault();
    event.stopPropagation();
    onPictures(pictures, pointer.current);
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
      onPointerMove={({ target, clientX, clientY }: PointerEvent) => {
        pointer.current = target instanceof HTMLCanvasElement ? { x: clientX, y: clientY } : undefined;
      }}
      onPointerLeave={() => {
        pointer.current = undefined;
      }}
      onPointerDownCapture={() => {
        const isLine = Boolean(api.current?.getAppState().multiElement);
        onLine.current = [...onLine.current.slice(-1), isLine];
      }}
      onDoubleClickCapture={(event) => {
        // It has ended the line, and the component would also open a text on it.
        if (onLine.current.includes(true)) event.stopPropagation();
      }}
      onKeyDown={redoByY}
      onKeyUp={endArrowMove}
    >
      {children}
    </Box>
  );
}

/** Which the component takes for shapes. */
function pasteText(event: ClipboardEvent, text: string): void {
  event.preventDefault();
  event.stopPropagation();
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/plain', text);
  document.dispatchEvent(new window.ClipboardEvent('paste', { clipboardData, cancelable: true }));
}

function isPicture(file: File): boolean {
  return file.type.startsWith('image/');
}

function isTextField(target: EventTarget): boolean {
  return target instanceof Element && target.matches('input, textarea, [contenteditable]');
}
