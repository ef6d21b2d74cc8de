import type { WhiteboardImage } from '../../../common/types/notes/whiteboard';
import {
  createBaseElement,
  createImageElement,
  createLineElement,
} from '../../utils/diagrams/elements/builders';
import type { ElementRecord, ImageFiles, Size, TextElement } from '../../utils/diagrams/elements/types';
import { LINE_HEIGHT, measureText } from '../../utils/diagrams/text/measureText';
import { wrapTextToWidth } from '../../utils/diagrams/text/wrapText';
import { generateElementId } from '../../utils/whiteboards/canvasText';
import { BODY_SIZE, type MarkdownBlock, type TextBlock } from './parseMarkdownBlocks';

/** By the address under which a text names them. */
export type MarkdownImages = Readonly<Record<string, MarkdownImage>>;

interface MarkdownImage {
  readonly dataURL?: string;
  /** Where one is that can't be had now. */
  readonly address?: string;
  readonly mimeType?: string;
  /** Missing for one that can't be measured. */
  readonly size?: Size;
}

interface BlockLayout {
  readonly elements: readonly ElementRecord[];
  readonly fileMap: ImageFiles;
}

const LEFT = 100;
const TOP = 100;
const GAP = 20;
const TEXT_WIDTH = 800;
/** The hand-drawn font runs wider than the one that is measured, by up to a quarter in English. */
const WRAP_WIDTH = 640;

const PICTURE_BOX: Size = { width: 400, height: 300 };

export const CODE_COLOR = '#0066cc';
const PLAIN = { indent: 0, color: '#1e1e1e', fontFamily: 1, extraGap: 0 };
const LOOKS: Readonly<Record<TextBlock['type'], typeof PLAIN>> = {
  paragraph: PLAIN,
  listitem: PLAIN,
  header: { ...PLAIN, extraGap: 30 },
  quote: { ...PLAIN, indent: 20, color: '#666666' },
  codeblock: { ...PLAIN, color: CODE_COLOR, fontFamily: 3, extraGap: 20 },
};

/** One column. A picture that isn't known is left out. */
export function layoutBlocksAsElements(
  blocks: readonly MarkdownBlock[],
  images: MarkdownImages = {},
): BlockLayout {
  const elements: ElementRecord[] = [];
  const fileMap: Record<string, WhiteboardImage> = {};
  let y = TOP;
  const add = (element: ElementRecord, gap: number) => {
    elements.push(element);
    y += element.height + gap;
  };

  for (const block of blocks) {
    if (block.type === 'divider') add(drawDivider(y + 10), 2 * GAP);
    else if (block.type === 'image') {
      const image = images[block.url];
      if (image?.dataURL) {
        const id = generateElementId();
        const { dataURL, mimeType, size } = image;
        fileMap[id] = { mimeType: mimeType || 'image/png', id, dataURL, created: Date.now() };
        const picture = createImageElement(id, { x: LEFT, y, ...fitPicture(size) });
        add({ ...picture, link: block.link ?? null }, 2 * GAP);
      } else if (image?.address) add(drawText(linkTo(image.address, block.alt), y), GAP);
    } else if (block.text) add(drawText(block, y), GAP + LOOKS[block.type].extraGap);
  }
  return { elements, fileMap };
}

function linkTo(address: string, name: string): TextBlock {
  return { type: 'paragraph', text: name || address, link: address, fontSize: BODY_SIZE };
}

function drawDivider(y: number): ElementRecord {
  return createLineElement({
    x: LEFT,
    y,
    stroke: '#cccccc',
    points: [
      [0, 0],
      [600, 0],
    ],
  });
}

/** In its own proportions, and never larger than it is. */
function fitPicture({ width, height }: Size = PICTURE_BOX): Size {
  const scale = Math.min(1, PICTURE_BOX.width / width, PICTURE_BOX.height / height);
  return { width: width * scale, height: height * scale };
}

/** The drawing component breaks no line by itself, and cuts off what reaches out of the box. */
function drawText(block: TextBlock, y: number): TextElement {
  const { type, text, link, fontSize } = block;
  const { indent, color, fontFamily } = LOOKS[type];
  const shown = type === 'codeblock' ? text : wrapTextToWidth(text, WRAP_WIDTH, fontSize);
  // Each letter of code takes as much room as a wide one.
  const measured = type === 'codeblock' ? shown.replace(/[\t -~]/g, 'n') : shown;
  const usualHeight = fontSize * 1.5 * Math.ceil(text.length / 50);
  return {
    ...createBaseElement('text'),
    x: LEFT + indent,
    y,
    // The sign of a link stands beside the box, and so does the properties panel of a text that is clicked.
    width: Math.min(1, measureText(measured, fontSize).width / WRAP_WIDTH) * TEXT_WIDTH,
    height: Math.max(usualHeight, shown.split('\n').length * fontSize * LINE_HEIGHT),
    strokeColor: color,
    roughness: 0,
    roundness: null,
    text: shown,
    originalText: text,
    fontSize,
    fontFamily,
    textAlign: 'left',
    verticalAlign: 'top',
    baseline: fontSize,
    containerId: null,
    link: link ?? null,
    lineHeight: LINE_HEIGHT,
    ...(shown !== text && { autoResize: false }),
    ...(block.type === 'codeblock' && { customData: { language: block.language } }),
  };
}
