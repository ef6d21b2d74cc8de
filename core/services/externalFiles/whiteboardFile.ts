import { isRecord } from '../../../common/isRecord';
import type { ExternalScene } from '../../../common/types/files/externalFile';
import type { WhiteboardElement, WhiteboardImages } from '../../../common/types/notes/whiteboard';

type WhiteboardDocument = Readonly<Record<string, unknown>> & { readonly elements: readonly unknown[] };

export function parseWhiteboard(text: string): ExternalScene {
  const { elements, appState, files } = parseDocument(text);
  const background = isRecord(appState) ? appState.viewBackgroundColor : undefined;
  return {
    elements: elements.filter(isVisibleElement),
    appState: { viewBackgroundColor: typeof background === 'string' && background ? background : '#ffffff' },
    files: isImageTable(files) ? files : {},
  };
}

/** The text of a whiteboard file with another scene in it. Whatever else the file holds stays. */
export function replaceScene(text: string, scene: ExternalScene): string {
  const file = parseDocument(text);
  const background = scene.appState?.viewBackgroundColor;
  const changed = {
    ...file,
    type: file.type ?? 'excalidraw',
    version: file.version ?? 2,
    source: file.source ?? 'Zezar',
    elements: scene.elements,
    appState: {
      ...(isRecord(file.appState) && file.appState),
      ...(background && { viewBackgroundColor: background }),
    },
    files: scene.files,
  };
  return JSON.stringify(changed, null, 2);
}

/** A scene that lost a part on its way here would erase that part of the file. */
export function isCompleteScene(scene: unknown): scene is ExternalScene {
  return isRecord(scene) && Array.isArray(scene.elements) && isRecord(scene.files);
}

function parseDocument(text: string): WhiteboardDocument {
  const document = parseJson(text);
  if (!isRecord(document) || !Array.isArray(document.elements)) {
    throw new Error('不是有效的 Excalidraw 文件（缺少 elements）');
  }
  return { ...document, elements: document.elements };
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    throw new Error('不是有效的 Excalidraw 文件（JSON 解析失败）');
  }
}

/** The drawing component mends incomplete elements itself: whatever is turned away here is lost at the next save. */
function isVisibleElement(element: unknown): element is WhiteboardElement {
  return isRecord(element) && !element.isDeleted;
}

function isImageTable(files: unknown): files is WhiteboardImages {
  return isRecord(files);
}
