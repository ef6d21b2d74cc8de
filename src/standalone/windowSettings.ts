import { findBridge } from '../api/bridge';
import { onSynced } from '../store/onSynced';
import { useStandaloneStore } from '../store/useStandaloneStore';
import { useStore } from '../store/useStore';
import { joinEndings } from '../utils/joinEndings';
import { shortcutManager } from '../utils/shortcuts/ShortcutManager';

/** Copies the stored settings into both stores of the window. Never fails: without an answer the present ones stay. */
export async function loadSettings(): Promise<void> {
  await useStore.getState().initializeSettings();
  const { theme, primaryColor, whiteboardStyle, editorMode } = useStore.getState();
  useStandaloneStore.setState({ theme, primaryColor, whiteboardStyle, editorMode });
}

/** Takes in what is changed in another window or on another computer. Answers how to end it. */
export function followSettings(): () => void {
  const reload = () => void loadSettings();
  const readKeys = () => void shortcutManager.initialize();
  return joinEndings(
    findBridge()?.settings?.onSettingChanged(({ key }) => (key === 'shortcuts' ? readKeys() : reload())),
    onSynced(reload),
    onSynced(readKeys),
  );
}
