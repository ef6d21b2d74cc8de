import { elementBounds } from '../../../common/elementBounds';
import { isRecord } from '../../../common/isRecord';
import type {
  WhiteboardAppState,
  WhiteboardElement,
  WhiteboardStyle,
} from '../../../common/types/notes/whiteboard';
import type { Size } from '../../utils/diagrams/elements/types';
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
    const { x, y } = elementBounds(old);
    return {
      elements: [
        ...shown.elements.filter((element) => element !== old),
        ...translateElementsTo(elements, x, y),
      ],
      appState: shown.appState,
      // The old file stays at hand, as a copy of the picture may show it. A save names only files that are used.
      files: { ...shown.files, ...files },
    };
  };
}

export function drawSvg(code: string, replacedId?: string): SceneEdit {
  if (replacedId === undefined) return addInMiddle(createSvgImageElement(code, AT_ORIGIN));
  return (shown) => {
    const old = findReplaced(shown, replacedId, '请输入 SVG 源码');
    const { elements, files } = redrawSvg(old, code);
    return {
      elements: shown.elements.flatMap((element) => (element === old ? elements : [element])),
      appState: shown.appState,
      files: { ...shown.files, ...files },
    };
  };
}

/** The same element with another picture: its place, size and bindings stay. */
function redrawSvg(old: WhiteboardElement, code: string): Addition {
  const { width, height } = elementBounds(old);
  const generatedBy = isRecord(old.customData) && old.customData.generatedBy;
  const { elements, files } = createSvgImageElement(code, {
    source: String(generatedBy || 'manual'),
    maxWidth: Math.max(MIN_SVG_SIDE, width),
    maxHeight: Math.max(MIN_SVG_SIDE, height),
  });
  const [{ fileId, versionNonce, updated, customData }] = elements;
  const version = Number(old.version ?? 1) + 1;
  return { elements: [{ ...old, fileId, version, versionNonce, updated, customData }], files };
}

function findReplaced({ elements }: Drawing, id: string, failure: string): WhiteboardElement {
  const replaced = elements.find((element) => element.id === id);
  if (!replaced) throw new Error(failure);
  return replaced;
}
