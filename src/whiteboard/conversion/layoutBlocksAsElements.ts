import type { WhiteboardImage } from '../../../common/types/notes/whiteboard';
import {
  createBaseElement,
  createImageElement,
  createLineElement,
} from '../../utils/diagrams/elements/builders';
import type { ElementRecord, ImageFiles, Size, TextElement } from '../../utils/diagrams/elements/types';
import { LINE_HEIGHT } from '../../utils/diagrams/text/measureText';
import { wrapTextToWidth } from '../../utils/diagrams/text/wrapText';
import { generateElementId } from '../../utils/whiteboards/canvasText';
import type { MarkdownBlock, TextBlock } from './parseMarkdownBlocks';

/** By the address under which a text names them. */
export type MarkdownImages = Readonly<Record<string, MarkdownImage>>;

interface MarkdownImage {
  readonly dataURL?: string;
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
/** The hand-drawn font runs wider than the one that is measured. */
const WRAP_WIDTH = 700;

const PICTURE_BOX: Size = { width: 400, height: 300 };

const PLAIN = { indent: 0, color: '#1e1e1e', fontFamily: 1, extraGap: 0 };
const LOOKS: Readonly<Record<TextBlock['type'], typeof PLAIN>> = {
  paragraph: PLAIN,
  listitem: PLAIN,
  header: { ...PLAIN, extraGap: 30 },
  quote: { ...PLAIN, indent: 20, color: '#666666' },
  codeblock: { ...PLAIN, color: '#0066cc', fontFamily: 3, extraGap: 20 },
};

/** One column. A picture that isn't at hand is left out. */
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
      const { dataURL, mimeType, size } = images[block.url] ?? {};
      if (!dataURL) continue;
      const id = generateElementId();
      fileMap[id] = { mimeType: mimeType || 'image/png', id, dataURL, created: Date.now() };
      add(createImageElement(id, { x: LEFT, y, ...fitPicture(size) }), 2 * GAP);
    } else if (block.text) add(drawText(block, y), GAP + LOOKS[block.type].extraGap);
  }
  return { elements, fileMap };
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
function drawText({ type, text, fontSize }: TextBlock, y: number): TextElement {
  const { indent, color, fontFamily } = LOOKS[type];
  const shown = type === 'codeblock' ? text : wrapTextToWidth(text, WRAP_WIDTH, fontSize);
  const usualHeight = fontSize * 1.5 * Math.ceil(text.length / 50);
  return {
    ...createBaseElement('text'),
    x: LEFT + indent,
    y,
    width: TEXT_WIDTH,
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
    lineHeight: LINE_HEIGHT,
    ...(shown !== text && { autoResize: false }),
  };
}
