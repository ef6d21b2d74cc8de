import { useState } from 'react';
import type { WhiteboardEditorProps } from './WhiteboardEditor';

export interface WhiteboardHandle {
  /** To be given to the editor. */
  readonly editorProps: Pick<WhiteboardEditorProps, 'onGetContent' | 'onExportPNG'>;
  /** False until an editor has been loaded. */
  readonly isLoaded: () => boolean;
  /** Null while no drawing is ready. */
  readonly getSceneContent: () => Promise<string | null>;
  readonly exportScenePng: () => Promise<void>;
}

/** For the host of a whiteboard editor: keeps the functions that the editor hands over. It never changes. */
export function useWhiteboardHandle(): WhiteboardHandle {
  return useState(createHandle)[0];
}

function createHandle(): WhiteboardHandle {
  let read: WhiteboardHandle['getSceneContent'] | undefined;
  let exportPng: WhiteboardHandle['exportScenePng'] | undefined;
  return {
    editorProps: {
      onGetContent: (given) => {
        read = given;
      },
      onExportPNG: (given) => {
        exportPng = given;
      },
    },
    isLoaded: () => read !== undefined,
    getSceneContent: async () => (await read?.()) ?? null,
    exportScenePng: async () => exportPng?.(),
  };
}
