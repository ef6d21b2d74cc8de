import type { ExcalidrawElementSkeleton } from '@excalidraw/excalidraw/data/transform';
import type { Arrowhead } from '@excalidraw/excalidraw/element/types';
import type { WhiteboardElement } from '../../../../common/types/notes/whiteboard';
import { debugLogger } from '../../debugLogger';
import { loadDrawingComponent } from '../../whiteboards/drawingComponent';
import { readWhiteboardStyle } from '../../whiteboards/readWhiteboardStyle';
import type { ContentOffset, ElementCustomData, ImageFiles, Point, Size } from '../elements/types';
import { cleanMermaidSource } from './cleanMermaidSource';
import { fillShapes } from './fillShapes';
import { prepareMermaidFiles } from './prepareMermaidFiles';
import { runMermaidConverter } from './runMermaidConverter';
import { uncoverNumbers } from './uncoverNumbers';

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

/** In capitals it would be a type, as in "List<B>". */
const HTML_TAG = /<\/?(?:b|i|u|strong|em|small|big|sub|sup|font|span|code|p|div|center)(?:\s[^<>]*)?>/g;

/** Fails with the parser's own message for source that it can't read. */
export async function mermaidToWhiteboardElements(
  source: string,
  { offsetX = 100, offsetY = 100 }: Partial<ContentOffset> = {},
): Promise<MermaidDrawing> {
  const mermaidSource = cleanMermaidSource(source);
  const [converted, component, style] = await Promise.all([
    runMermaidConverter(mermaidSource),
    loadDrawingComponent(),
    readWhiteboardStyle(),
  ]);
  if (converted.elements.length === 0) throw new Error('Mermaid 解析未生成任何元素');

  const isNeat = style === 'neat';
  const skeletons = converted.elements
    .toSorted((one, other) => Number(liesOnTop(one)) - Number(liesOnTop(other)))
    .map((skeleton) => nameArrowheads(adaptWords(skeleton, isNeat)));
  const all = component.convertToExcalidrawElements(skeletons, { regenerateIds: true });
  const drawn = uncoverNumbers(isNeat ? fillShapes(all) : all);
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

/** The notes and numbers of messages come last, or the bar of who is active would cover them. They are boxes without an id. */
function liesOnTop(skeleton: ExcalidrawElementSkeleton): boolean {
  return (
    skeleton.type === 'rectangle' && !skeleton.id && 'label' in skeleton && Boolean(skeleton.label?.text)
  );
}

/** The converter leaves the line breaks and the HTML of a label as they were written. */
function adaptWords(skeleton: ExcalidrawElementSkeleton, isNeat: boolean): ExcalidrawElementSkeleton {
  const adapt = (text: string) => ({
    text: text.replace(/<br\s*\/?>/gi, '\n').replace(HTML_TAG, ''),
    // Words are measured, and broken into lines, in the font in which they will be shown.
    ...(isNeat && { fontFamily: 2 }),
  });
  if (skeleton.type === 'text') return { ...skeleton, ...adapt(skeleton.text) };
  if (!('label' in skeleton) || !skeleton.label?.text) return skeleton;
  return { ...skeleton, label: { ...skeleton.label, ...adapt(skeleton.label.text) } };
}

function nameArrowheads(skeleton: ExcalidrawElementSkeleton): ExcalidrawElementSkeleton {
  if (skeleton.type !== 'arrow') return skeleton;
  const startArrowhead = ARROWHEADS.get(skeleton.startArrowhead);
  const endArrowhead = ARROWHEADS.get(skeleton.endArrowhead);
  return { ...skeleton, ...(startArrowhead && { startArrowhead }), ...(endArrowhead && { endArrowhead }) };
}
