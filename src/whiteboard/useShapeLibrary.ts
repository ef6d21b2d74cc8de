import type { LibraryItem, LibraryItems } from '@excalidraw/excalidraw/types';
import { use, useEffect } from 'react';
import { findBridge, requireBridge } from '../api/bridge';
import { requireData } from '../api/requireData';
import { saveUntilStored } from '../store/saving/saveUntilStored';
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
        if (key !== SETTING) return;
        // It lacks what was put aside here and is still to be stored.
        void api?.updateLibrary({ libraryItems: readItems(value), merge: unsaved !== undefined });
      }),
    [api],
  );
}

/** Of the shapes that were last read. The component also writes what has just come from another window. */
let storedMark = '';
/** What the database has not taken yet. Later changes build on it. */
let unsaved: LibraryItems | undefined;

/** The component asks for the stored shapes before each write, and changes only what the user has changed. */
const adapter = {
  load: async () => {
    const libraryItems = unsaved ?? (await readStored());
    storedMark = markOf(libraryItems);
    return { libraryItems };
  },
  save: async ({ libraryItems }: { readonly libraryItems: LibraryItems }) => {
    if (markOf(libraryItems) === storedMark) return;
    unsaved = libraryItems;
    await saveUntilStored(async () => {
      if (unsaved !== libraryItems) return;
      requireData(await requireBridge().settings.set(SETTING, libraryItems), '保存素材库失败');
      if (unsaved === libraryItems) unsaved = undefined;
    });
  },
};

async function readStored(): Promise<LibraryItems> {
  // Unlike a single one, a setting that was never stored is no failure here.
  const answer = await requireBridge().settings.getMultiple([SETTING]);
  return readItems(requireData(answer, '读取素材库失败')[SETTING]);
}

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
