import { elementBounds } from '../../../common/elementBounds';
import { isRecord } from '../../../common/isRecord';
import type {
  WhiteboardAppState,
  WhiteboardElement,
  WhiteboardStyle,
} from '../../../common/types/notes/whiteboard';
import type { Size } from '../../utils/diagrams/elements/types';
import { followChanges } from '../../utils/diagrams/patch/followChanges';
import {
  createSvgImageElement,
  MIN_SVG_SIDE,
  mermaidToWhiteboardElements,
} from '../../utils/diagrams/svgAsset';
import type { Drawing } from '../../utils/whiteboards/drawingComponent';
import { normalizeSceneElements } from '../../utils/whiteboards/normalizeSceneElements';
import { centerElementsInViewport, translateElementsTo } from '../scene/placeElements';

/** A drawing as the component shows it, with the size of its view. */
interface ShownDrawing extends Drawing {
  readonly appState: WhiteboardAppState & Size;
}

/** Makes the new drawing of the present one. What takes time is done before, so that it meets the latest. */
export type SceneEdit = (shown: ShownDrawing) => Drawing;

type Addition = Pick<Drawing, 'elements' | 'files'>;

const AT_ORIGIN = { offsetX: 0, offsetY: 0 };

export function addInMiddle({ elements, files }: Addition): SceneEdit {
  return (shown) => ({
    elements: [...shown.elements, ...centerElementsInViewport(elements, shown.appState)],
    appState: shown.appState,
    files: { ...shown.files, ...files },
  });
}

export async function drawMermaid(
  source: string,
  style: WhiteboardStyle,
  replacedId?: string,
): Promise<SceneEdit> {
  const { files, ...diagram } = await mermaidToWhiteboardElements(source, AT_ORIGIN);
  const elements = normalizeSceneElements(diagram.elements, style);
  if (replacedId === undefined) return addInMiddle({ elements, files });
  return (shown) => {
    const old = findReplaced(shown, replacedId, '请输入 Mermaid DSL');
    return replaceInPlace(shown, old, { elements: redrawMermaid(old, elements), files });
  };
}

export function drawSvg(code: string, replacedId?: string): SceneEdit {
  if (replacedId === undefined) return addInMiddle(createSvgImageElement(code, AT_ORIGIN));
  return (shown) => {
    const old = findReplaced(shown, replacedId, '请输入 SVG 源码');
    return replaceInPlace(shown, old, redrawSvg(old, code));
  };
}

function replaceInPlace(shown: ShownDrawing, old: WhiteboardElement, { elements, files }: Addition): Drawing {
  const before = new Map(shown.elements.map((element) => [element.id, element]));
  // Arrows go on meeting a picture that gets another height.
  const redrawn = new Map(elements.flatMap((element) => (element.id === old.id ? [[old.id, element]] : [])));
  const scene = followChanges(before, redrawn, new Set());
  return {
    elements: [...scene.values()].flatMap((element) => (element.id === old.id ? elements : [element])),
    appState: shown.appState,
    // The old file stays at hand, as a copy of the picture may show it. A save names only files that are used.
    files: { ...shown.files, ...files },
  };
}

/** Other code can also make shapes of what was a picture. */
function redrawMermaid(old: WhiteboardElement, drawn: Addition['elements']): Addition['elements'] {
  const { x, y, width } = elementBounds(old);
  const [picture, ...others] = drawn;
  if (picture?.type !== 'image' || others.length > 0) return translateElementsTo(drawn, x, y);
  const size = elementBounds(picture);
  return [{ ...withPicture(old, picture), height: (width * size.height) / size.width, crop: null }];
}

function redrawSvg(old: WhiteboardElement, code: string): Addition {
  const { width, height } = elementBounds(old);
  const generatedBy = isRecord(old.customData) && old.customData.generatedBy;
  const { elements, files } = createSvgImageElement(code, {
    source: String(generatedBy || 'manual'),
    maxWidth: Math.max(MIN_SVG_SIDE, width),
    maxHeight: Math.max(MIN_SVG_SIDE, height),
  });
  return { elements: [withPicture(old, elements[0])], files };
}

/** The same element with another picture: its place, size and bindings stay. */
function withPicture(
  old: WhiteboardElement,
  { fileId, versionNonce, updated, customData }: WhiteboardElement,
): WhiteboardElement {
  const version = Number(old.version ?? 1) + 1;
  return { ...old, fileId, version, versionNonce, updated, customData };
}

function findReplaced({ elements }: Drawing, id: string, failure: string): WhiteboardElement {
  const replaced = elements.find((element) => element.id === id);
  if (!replaced) throw new Error(failure);
  return replaced;
}
