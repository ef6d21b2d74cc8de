import Box from '@mui/material/Box';
import { type DragEvent, type ReactNode, useRef } from 'react';
import { notifyError } from '../ui/notify/notify';
import { endArrowMove } from './scene/arrowMoves';
import { mayEmbedScene, withoutEmbeddedScene } from './scene/withoutEmbeddedScene';

/** How the component passes shapes from its library to the board. Any page outside can offer the same. */
const SHAPES = 'application/vnd.excalidrawlib+json';

/** Drops that were looked at, and are on their way to the component again. */
const cleared = new WeakSet<Event>();

interface DropGuardProps {
  /** A picture is dropped or pasted. The component takes a while until it shows on the board. */
  readonly onPicture?: () => void;
  readonly children: ReactNode;
}

/**
 * Goes around the drawing component. Although loading a scene is switched off, it would put a dropped one in the place of the
 * whole board, also one that hides in a picture, and forget the board's own pictures beyond undoing.
 */
export function DropGuard({ onPicture, children }: DropGuardProps) {
  const isOwnDrag = useRef(false);
  const tellOfPicture = ({ files: [file] }: DataTransfer) => file && isPicture(file) && onPicture?.();
  return (
    <Box
      sx={{ display: 'contents' }}
      onDragStartCapture={() => {
        isOwnDrag.current = true;
      }}
      onDragEndCapture={() => {
        isOwnDrag.current = false;
      }}
      onDropCapture={(event) => {
        tellOfPicture(event.dataTransfer);
        holdBack(event, isOwnDrag.current);
      }}
      onPasteCapture={(event) => tellOfPicture(event.clipboardData)}
      onKeyUp={endArrowMove}
    >
      {children}
    </Box>
  );
}

function holdBack(event: DragEvent, isOwnDrag: boolean): void {
  if (!isOwnDrag && event.dataTransfer.types.includes(SHAPES)) return void refuse(event);
  const [file] = event.dataTransfer.files;
  if (!file || cleared.has(event.nativeEvent)) return;
  if (!isPicture(file)) return void refuse(event);
  if (!mayEmbedScene(file)) return;

  event.preventDefault();
  event.stopPropagation();
  dropAgain(file, event).catch((error) => {
    console.error('[WhiteboardEditor] 读取图片失败:', error);
    notifyError('无法读取这张图片');
  });
}

function isPicture(file: File): boolean {
  return file.type.startsWith('image/');
}

function refuse(event: DragEvent): void {
  event.preventDefault();
  event.stopPropagation();
  notifyError('只能把图片拖入画布');
}

async function dropAgain(picture: File, { target, clientX, clientY }: DragEvent): Promise<void> {
  const dataTransfer = new DataTransfer();
  dataTransfer.items.add(await withoutEmbeddedScene(picture));
  const drop = new window.DragEvent('drop', {
    dataTransfer,
    clientX,
    clientY,
    bubbles: true,
    cancelable: true,
  });
  cleared.add(drop);
  target.dispatchEvent(drop);
}
