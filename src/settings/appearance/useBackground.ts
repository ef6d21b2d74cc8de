/*
 * Derives the background mode from the stored pattern and offers the actions that change pattern
 * and wallpaper. Every change goes through showAndSave, which updates the store first, then
 * writes, and restores the earlier values if the write fails. The actions look only at the boolean
 * it returns to pick their message. The word 'custom' as pattern means that the wallpaper is
 * shown, so pattern and path have to agree.
 */
import { useState } from 'react';
import { errorMessage, NO_WALLPAPER_CHOSEN } from '../../../common/errorMessage';
import type { ResultEnvelope } from '../../../common/types/result';
import { useStore } from '../../store/useStore';
import { BACKGROUND_TEXTURES } from '../../theme/textures';
import { useSettingsPage } from '../shared/useSettingsPage';

type BackgroundMode = 'none' | 'pattern' | 'wallpaper';

interface Background {
  readonly backgroundPattern: string;
  readonly wallpaperPath: string;
}

/** What lies beneath the window's content, and the ways to change it. */
export function useBackground() {
  const { showSnackbar } = useSettingsPage();
  const pattern = useStore((state) => state.backgroundPattern);
  const wallpaper = useStore((state) => state.wallpaperPath);
  const [isChoosing, setChoosing] = useState(false);

  const applyBackgroundPattern = async (backgroundPattern: string) => {
    const write = () => appBridge.settings.set('backgroundPattern', backgroundPattern);
    if (!(await showAndSave({ backgroundPattern }, write))) showSnackbar('背景样式切换失败', 'error');
  };

  const chooseWallpaper = async () => {
    // Keeps a second file dialog from opening while the first one is pending.
    if (isChoosing) return;
    setChoosing(true);
    try {
      const answer = await appBridge.settings.selectWallpaper();
      // Closing the dialog without a choice arrives as a failed answer with this error. It ends
      // quietly, and the finally block still clears isChoosing.
      if (!answer.success && answer.error === NO_WALLPAPER_CHOSEN) return;
      // A success without a path is treated as a failure too. Its empty message lets the catch
      // fall back on the general text.
      if (!answer.success || !answer.data) throw new Error(answer.success ? '' : answer.error);
      if (await saveBoth({ backgroundPattern: 'custom', wallpaperPath: answer.data }))
        showSnackbar('壁纸已更新', 'success');
      else showSnackbar('壁纸保存失败', 'error');
    } catch (error) {
      showSnackbar(errorMessage(error) || '选择壁纸失败', 'error');
    } finally {
      setChoosing(false);
    }
  };

  const removeWallpaper = async () => {
    // With 'custom' the pattern must go as well, since its picture disappears. A texture in use
    // stays, and only the stored path is cleared.
    const backgroundPattern = pattern === 'custom' ? 'none' : pattern;
    if (await saveBoth({ backgroundPattern, wallpaperPath: '' })) showSnackbar('壁纸已移除', 'success');
    else showSnackbar('移除壁纸失败', 'error');
  };

  const changeBackgroundMode = (mode: BackgroundMode) => {
    // A wallpaper kept from before is shown again at once. Only without one does switching the
    // mode open the file dialog.
    if (mode === 'wallpaper') return wallpaper ? applyBackgroundPattern('custom') : chooseWallpaper();
    // Switching to textures starts with the first one, whichever was used earlier.
    const texture = mode === 'pattern' ? BACKGROUND_TEXTURES[0] : undefined;
    return applyBackgroundPattern(texture?.id ?? 'none');
  };

  const mode = modeOf(pattern);
  return {
    mode,
    pattern,
    wallpaper,
    isChoosing,
    applyBackgroundPattern,
    changeBackgroundMode,
    chooseWallpaper,
    removeWallpaper,
  };
}

/**
 * Whatever is neither 'custom' nor 'none' counts as a texture, so no texture may use those two
 * words as its id.
 */
function modeOf(pattern: string): BackgroundMode {
  if (pattern === 'custom') return 'wallpaper';
  return pattern === 'none' ? 'none' : 'pattern';
}

/** In one write, so that the pattern never names a wallpaper that isn't there. */
function saveBoth(background: Background): Promise<boolean> {
  return showAndSave(background, () => appBridge.settings.setMultiple({ ...background }));
}

/** The window shows the change at once, and what it showed before when the write fails. */
async function showAndSave(
  change: Partial<Background>,
  write: () => Promise<ResultEnvelope<unknown>>,
): Promise<boolean> {
  // Both fields are remembered before the store changes, even if the change names only one. Read
  // any later, they would already hold the new values.
  const { backgroundPattern, wallpaperPath } = useStore.getState();
  useStore.setState(change);
  try {
    const answer = await write();
    if (!answer.success) throw new Error(answer.error);
    return true;
  } catch (error) {
    console.error('保存背景设置失败:', error);
    useStore.setState({ backgroundPattern, wallpaperPath });
    return false;
  }
}
