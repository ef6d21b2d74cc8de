import type { LibraryItem, LibraryItems } from '@excalidraw/excalidraw/types';
import { use, useEffect } from 'react';
import { findBridge, requireBridge } from '../api/bridge';
import { requireData } from '../api/requireData';
import { trackPendingSave } from '../store/saving/saveBarrier';
import { forComponent, loadDrawingComponent } from '../utils/whiteboards/drawingComponent';
import type { DrawingApi } from './scene/componentScene';

const SETTING = 'whiteboardLibrary';

/** Keeps the shapes that the user has put aside, the same for all whiteboards and windows. */
export function useShapeLibrary(api: DrawingApi | undefined): void {
  const { useHandleLibrary } = use(loadDrawingComponent());
  useHandleLibrary({ excalidrawAPI: api ?? null, adapter, validateLibraryUrl: () => false });
  useEffect(
    () =>
      findBridge()?.settings?.onSettingChanged(({ key, value }) => {
        if (key === SETTING) void api?.updateLibrary({ libraryItems: readItems(value) });
      }),
    [api],
  );
}

/** Of the shapes that were last read. The component also writes what has just come from another window. */
let storedMark = '';

/** The component asks for the stored shapes before each write, and changes only what the user has changed. */
const adapter = {
  load: async () => {
    // Unlike a single one, a setting that was never stored is no failure here.
    const answer = await requireBridge().settings.getMultiple([SETTING]);
    const libraryItems = readItems(requireData(answer, '读取素材库失败')[SETTING]);
    storedMark = markOf(libraryItems);
    return { libraryItems };
  },
  save: async ({ libraryItems }: { readonly libraryItems: LibraryItems }) => {
    if (markOf(libraryItems) === storedMark) return;
    const save = requireBridge().settings.set(SETTING, libraryItems);
    trackPendingSave(SETTING, save);
    requireData(await save, '保存素材库失败');
  },
};

function markOf(items: LibraryItems): string {
  return JSON.stringify(
    items.map(({ id, elements }) => [id, elements.map((element) => element.versionNonce)]),
  );
}

/** They may come from anybody, like a scene. */
function readItems(value: unknown): LibraryItems {
  const items: readonly LibraryItem[] = Array.isArray(value) ? value : [];
  return items
    .filter((item) => Array.isArray(item?.elements))
    .map((item) => ({ ...item, elements: forComponent(item).elements }));
}
