import type { WhiteboardElement, WhiteboardImages } from '../../../common/types/notes/whiteboard';
import { writtenText } from '../../../common/writtenText';
import { PAGE_WIDTH } from '../../markdown/paste/pictures/embedPictures';
import { liveElements } from '../../utils/diagrams/elements/geometry';
import { pasteByKeys } from '../../utils/dom/pasteByKeys';
import { canvasToPngBlob } from '../../utils/media/canvasToPngBlob';
import { measurePicture } from '../../utils/media/measurePicture';
import { readAsDataUrl } from '../../utils/media/readAsDataUrl';
import { drawSceneToCanvas } from '../../utils/whiteboards/drawSceneToCanvas';
import { inReadingOrder } from '../conversion/readingOrder';
import { PARTS } from '../panels/componentParts';
import { findUnread, toAddresses } from './photos/storedPictures';

interface CopiedShapes {
  readonly elements: readonly WhiteboardElement[];
  readonly files: WhiteboardImages;
}

/** Carries the shapes themselves, for another board. */
const ATTRIBUTE = 'data-zezar-board';
const SCALE = 2;
/** Of what the component copies. */
const TYPE = 'excalidraw/clipboard';

let isTaught = false;
let copies = 0;

/**
 * The component copies shapes as the text of their JSON, which would arrive so in a note. They go as their words and as a
 * picture instead, and still whole to another board.
 */
export function teachClipboard(): void {
  const { clipboard } = navigator;
  if (isTaught || !clipboard) return;
  isTaught = true;
  const writeText = clipboard.writeText.bind(clipboard);
  const read = clipboard.read.bind(clipboard);
  clipboard.writeText = async (text) => {
    copies += 1;
    const shapes = readShapes(text);
    return shapes ? writeShapes(clipboard, shapes) : writeText(text);
  };
  // The component's own menu reads by itself, and would know neither our shapes nor the words beside a picture.
  clipboard.read = async () => {
    const board = document.activeElement?.closest(PARTS.root);
    if (!(board instanceof HTMLElement)) return read();
    await pasteByKeys(board, read);
    return [];
  };
}

/** Answers the JSON in what was copied on a board. */
export function findShapes(html: string): string | null {
  if (!html.includes(ATTRIBUTE)) return null;
  const page = new DOMParser().parseFromString(html, 'text/html');
  return page.querySelector(`[${ATTRIBUTE}]`)?.getAttribute(ATTRIBUTE) ?? null;
}

function readShapes(text: string): CopiedShapes | undefined {
  if (!text.startsWith(`{"type":"${TYPE}"`)) return undefined;
  const { elements, files = {} }: Partial<CopiedShapes> = JSON.parse(text);
  return elements && { elements, files };
}

async function writeShapes(clipboard: Clipboard, shapes: CopiedShapes): Promise<void> {
  const copy = copies;
  const unread = toAddresses(findUnread(shapes.elements, shapes.files));
  const json = JSON.stringify({ type: TYPE, ...shapes, files: { ...shapes.files, ...unread } });
  const elements = liveElements(shapes.elements);
  const words = inReadingOrder(elements)
    .flatMap((element) => (element.type === 'text' ? writtenText(element) : element.name || []))
    .join('\n');
  const write = (content: HTMLElement, picture?: Blob) => {
    content.setAttribute(ATTRIBUTE, json);
    const html = new Blob([content.outerHTML], { type: 'text/html' });
    const flavours = { 'text/plain': words, 'text/html': html, ...(picture && { [picture.type]: picture }) };
    return clipboard.write([new ClipboardItem(flavours)]);
  };

  // At once, for who pastes at once. The picture takes a moment.
  const text = document.createElement('div');
  text.append(
    ...words.split('\n').map((line) => Object.assign(document.createElement('p'), { textContent: line })),
  );
  await write(text);
  if (elements.every(({ type }) => type === 'text')) return;
  const scale = await findScale({ ...shapes, elements });
  const canvas = await drawSceneToCanvas({ ...shapes, elements }, { scale });
  const picture = await canvasToPngBlob(canvas);
  const image = Object.assign(document.createElement('img'), {
    src: await readAsDataUrl(picture),
    width: Math.min(canvas.width / scale, PAGE_WIDTH),
  });
  if (copy === copies && document.hasFocus()) await write(image, picture);
}

/** A photo alone goes with every pixel. */
async function findScale({ elements, files }: CopiedShapes): Promise<number> {
  const [first] = elements;
  const file = elements.length === 1 ? files[String(first?.fileId)] : undefined;
  const size = file && (await measurePicture(file.dataURL));
  return size ? size.width / Number(first?.width) : SCALE;
}
