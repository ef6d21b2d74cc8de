/*
 * Changes or deletes the user's picture and announces the result in a snackbar. The picture is
 * stored as the text that readImageAsBase64 returns, not as a path, and an empty string stands for
 * no picture.
 */
import { findBridge } from '../../api/bridge';
import { translate } from '../../i18n/translate';
import { measurePicture } from '../../utils/media/measurePicture';
import type { SettingsPageModel } from '../frame/SettingsPageModel';

type Page = Pick<SettingsPageModel, 'saveSetting' | 'showSnackbar'>;

const PICTURES = { name: '图片文件', extensions: ['jpg', 'jpeg', 'png', 'gif', 'bmp', 'webp'] };

export async function changeAvatar({ saveSetting, showSnackbar }: Page): Promise<void> {
  // Without a bridge there is no file dialog, so the call ends silently.
  const system = findBridge()?.system;
  if (!system) return;
  try {
    const { canceled, filePaths } = await system.showOpenDialog({
      title: '选择头像图片',
      filters: [PICTURES],
      properties: ['openFile'],
    });
    const [file] = filePaths;
    // Cancelling is no failure and shows no message. An empty list also ends here, as file is then
    // undefined.
    if (canceled || !file) return;
    const picture = await system.readImageAsBase64(file);
    // By its name alone a file is no picture yet.
    if ((await measurePicture(picture)) && (await saveSetting('userAvatar', picture))) {
      showSnackbar(translate('settings.avatarUpdateSuccess'), 'success');
      return;
    }
  } catch (error) {
    console.error('Failed to change avatar:', error);
  }
  // Reached after a thrown error, a picture without a measurable size or a refused save.
  showSnackbar(translate('settings.avatarUpdateFailed'), 'error');
}

export async function deleteAvatar({ saveSetting, showSnackbar }: Page): Promise<void> {
  if (await saveSetting('userAvatar', '')) {
    showSnackbar(translate('settings.avatarDeleted'), 'success');
    return;
  }
  console.error('Failed to delete avatar:', translate('settings.saveSettingsFailed'));
  showSnackbar(translate('settings.avatarDeleteFailed'), 'error');
}
