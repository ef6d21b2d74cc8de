import type * as Component from '@excalidraw/excalidraw';
import type { ExcalidrawElement } from '@excalidraw/excalidraw/element/types';
import type { AppState, BinaryFiles } from '@excalidraw/excalidraw/types';
import type {
  WhiteboardAppState,
  WhiteboardElement,
  WhiteboardImages,
} from '../../../common/types/notes/whiteboard';

export type DrawingComponent = typeof Component;

let loading: Promise<DrawingComponent> | undefined;

/** The only way to the drawing component. It is large, so it comes on first use. Always the same promise. */
export function loadDrawingComponent(): Promise<DrawingComponent> {
  loading ??= load();
  return loading;
}

/** The build tells it where its fonts are: see `scripts/build/drawingAssets.mjs`. */
async function load(): Promise<DrawingComponent> {
  const [component] = await Promise.all([
    import('@excalidraw/excalidraw'),
    import('@excalidraw/excalidraw/index.css'),
  ]);
  return component;
}

/** A scene with its pictures at hand. */
export interface Drawing {
  readonly elements: readonly WhiteboardElement[];
  readonly appState: WhiteboardAppState;
  readonly files: WhiteboardImages;
}

/**
 * The same records under the component's types, which brand ids and numbers. It checks and completes them itself, but would
 * fetch a picture that is only an address, and show the HTML that an `iframe` element carries. A scene may come from anybody.
 */
export function forComponent({ elements = [], appState = {}, files = {} }: Partial<Drawing>) {
  const closed: Drawing['elements'] = elements.map((element) =>
    element.type === 'iframe' ? { ...element, type: 'embeddable' } : element,
  );
  const inline = Object.entries(files).filter(
    ([, file]) => typeof file?.dataURL === 'string' && /^data:/i.test(file.dataURL),
  );
  return {
    elements: closed as readonly ExcalidrawElement[],
    appState: appState as Pick<AppState, keyof WhiteboardAppState>,
    files: Object.fromEntries(inline) as BinaryFiles,
  };
}
