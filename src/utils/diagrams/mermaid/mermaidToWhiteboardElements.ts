import type { ExcalidrawElementSkeleton } from '@excalidraw/excalidraw/data/transform';
import type { Arrowhead } from '@excalidraw/excalidraw/element/types';
import type { WhiteboardElement } from '../../../../common/types/notes/whiteboard';
import { debugLogger } from '../../debugLogger';
import { loadDrawingComponent } from '../../whiteboards/drawingComponent';
import type { ContentOffset, ElementCustomData, ImageFiles, Point, Size } from '../elements/types';
import { cleanMermaidSource } from './cleanMermaidSource';
import { prepareMermaidFiles } from './prepareMermaidFiles';
import { runMermaidConverter } from './runMermaidConverter';

interface MermaidDrawing {
  readonly elements: readonly (WhiteboardElement & Point & Size)[];
  readonly files: ImageFiles;
  /** 1: all of it can be edited. 3: the converter could only make a picture. */
  readonly tier: 1 | 3;
}

/** The converter's names for the heads of ER diagrams, and the nearest head that the drawing component knows. */
const ARROWHEADS = new Map<unknown, Arrowhead>([
  ['cardinality_one', 'crowfoot_one'],
  ['cardinality_exactly_one', 'crowfoot_one'],
  ['cardinality_zero_or_one', 'circle_outline'],
  ['cardinality_many', 'crowfoot_many'],
  ['cardinality_zero_or_many', 'crowfoot_many'],
  ['cardinality_one_or_many', 'crowfoot_one_or_many'],
]);

/** Fails with the parser's own message for source that it can't read. */
export async function mermaidToWhiteboardElements(
  source: string,
  { offsetX = 100, offsetY = 100 }: Partial<ContentOffset> = {},
): Promise<MermaidDrawing> {
  const mermaidSource = cleanMermaidSource(source);
  const [converted, component] = await Promise.all([
    runMermaidConverter(mermaidSource),
    loadDrawingComponent(),
  ]);
  if (converted.elements.length === 0) throw new Error('Mermaid 解析未生成任何元素');

  const drawn = component.convertToExcalidrawElements(
    converted.elements.map(breakLines).map(nameArrowheads),
    {
      regenerateIds: true,
    },
  );
  const files = await prepareMermaidFiles(converted.files ?? {}, drawn);
  const tier = drawn.some(({ type }) => type === 'image') ? 3 : 1;
  const elements = drawn.map((element) => {
    const origin: ElementCustomData =
      element.type === 'image'
        ? { tier: 3, kind: 'mermaid-image', mermaidSource }
        : { tier, kind: 'mermaid-native' };
    const customData = { ...element.customData, ...origin };
    return { ...element, x: element.x + offsetX, y: element.y + offsetY, customData };
  });
  debugLogger.log(`[mermaidNative] 元素数=${elements.length} tier=${tier}`);
  return { elements, files, tier };
}

/** The converter leaves Mermaid's line break in a label as it was written. */
function breakLines(skeleton: ExcalidrawElementSkeleton): ExcalidrawElementSkeleton {
  const withBreaks = (text: string) => text.replace(/<br\s*\/?>/gi, '\n');
  if (skeleton.type === 'text') return { ...skeleton, text: withBreaks(skeleton.text) };
  if (!('label' in skeleton) || !skeleton.label?.text) return skeleton;
  return { ...skeleton, label: { ...skeleton.label, text: withBreaks(skeleton.label.text) } };
}

function nameArrowheads(skeleton: ExcalidrawElementSkeleton): ExcalidrawElementSkeleton {
  if (skeleton.type !== 'arrow') return skeleton;
  const startArrowhead = ARROWHEADS.get(skeleton.startArrowhead);
  const endArrowhead = ARROWHEADS.get(skeleton.endArrowhead);
  return { ...skeleton, ...(startArrowhead && { startArrowhead }), ...(endArrowhead && { endArrowhead }) };
}
