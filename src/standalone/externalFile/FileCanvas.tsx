import { useTheme } from '@mui/material/styles';
import { useCallback, useRef } from 'react';
import type { ExternalScene } from '../../../common/types/files/externalFile';
import { ExternalWhiteboardView } from '../../whiteboard/ExternalWhiteboardView';
import type { DrawingApi } from '../../whiteboard/scene/componentScene';
import type { ExternalFileEditing } from './ExternalFileEditing';
import type { SceneLook } from './whiteboardScene';

interface FileCanvasProps {
  readonly editing: ExternalFileEditing;
  readonly scene: ExternalScene;
  readonly editable: boolean;
}

export function FileCanvas({ editing, scene, editable }: FileCanvasProps) {
  const isDark = useTheme().palette.mode === 'dark';
  const api = useRef<DrawingApi>(null);
  const lastStamp = useRef<string>(null);

  const report = useCallback(
    (elements: SceneLook['elements'], appState: SceneLook['appState']) => {
      // The component offers itself while it is still empty. Saved then, it would erase the file.
      editing.canvas.current = api.current;
      // Most reports are of scrolling and pointing, and a fingerprint of a large drawing is dear.
      const stamp = `${appState?.viewBackgroundColor} ${elements.map(({ version, versionNonce }) => `${version}:${versionNonce}`)}`;
      if (stamp === lastStamp.current) return;
      lastStamp.current = stamp;
      editing.changeScene({ elements, appState });
    },
    [editing],
  );

  return (
    <ExternalWhiteboardView
      whiteboard={scene}
      isDark={isDark}
      editable={editable}
      onChange={report}
      apiRef={api}
    />
  );
}
