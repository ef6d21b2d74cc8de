/*
 * Turns a described canvas into finished elements and their image files. The tree is normalized
 * and validated, then measured, then placed below an optional heading, and connectors are drawn
 * last because they need the placed elements. The closing passes depend on their order too:
 * colours are brought into one form before contrast compares them, and contrast relies on the list
 * running from the bottom up.
 */
import { drawConnectors } from '../connectors/drawConnectors';
import { START_OFFSET, validateElementGeometry } from '../elements/geometry';
import type { ContentOffset, ElementRecord, ImageFiles } from '../elements/types';
import { measureCanvasNode, placeCanvasNode } from '../layout/dispatch';
import { drawText, heightWithGap, optionalText } from '../layout/texts';
import { normalizeCanvasRoot } from '../tree/normalizeCanvasRoot';
import { Props } from '../tree/Props';
import { readConnector } from '../tree/readConnector';
import { validateCanvasTree } from '../tree/validateCanvasTree';
import { ensureContrast, normalizeElementColors } from './colorPasses';
import { collectSvgFiles } from './svgNodes';

const TITLE = { size: 36, width: 900, gap: 32 } as const;
/** Their own title stands in them. */
const TITLED: ReadonlySet<string> = new Set(['group', 'screen', 'card', 'chart', 'nav.top']);

interface ComposedCanvas {
  /** From the bottom up: the title, the tree, the connectors. */
  readonly elements: readonly ElementRecord[];
  readonly files: ImageFiles;
}

/** Checks, lays out and connects a described canvas whose `svg` nodes are prepared. */
export function composeCanvasElements(
  canvas: unknown,
  { offsetX = START_OFFSET.offsetX, offsetY = START_OFFSET.offsetY }: Partial<ContentOffset> = {},
): ComposedCanvas {
  if (!canvas) return { elements: [], files: {} };
  const fields = new Props(canvas);
  const root = validateCanvasTree(normalizeCanvasRoot(canvas), fields.get('connectors'));
  // Has to come before the placing below. `null` offers no width, so that a root without `w` takes
  // its natural one.
  measureCanvasNode(root, root.props.number('w') ?? null);

  // Models also write it among the fields of the root.
  const heading = fields.text('title') || (TITLED.has(root.type) ? '' : root.props.text('title'));
  const title = optionalText(heading, TITLE.size, TITLE.width);
  // The heading moves the tree down by its height and gap: at offset 100, a heading 45 high puts
  // the tree at 100 + 45 + 32 = 177. Without a title the first entry is dropped by the filter.
  const placed = [
    drawText(title, offsetX, offsetY),
    ...placeCanvasNode(root, offsetX, offsetY + heightWithGap(title, TITLE.gap)),
  ].filter((element) => element !== undefined);
  const connected = drawConnectors(root, fields.list('connectors').map(readConnector), placed);
  return {
    elements: validateElementGeometry(ensureContrast(connected.map(normalizeElementColors))),
    files: collectSvgFiles(canvas),
  };
}
