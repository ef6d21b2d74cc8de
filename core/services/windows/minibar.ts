import type { Size } from '../../../common/types/system/window';
import type { SettingsService } from '../settings/SettingsService';

const MINIBAR_SIZE: Size = { width: 300, height: 280 };

/** Note and todo windows open small when the user prefers that; their pages can change it later. */
export async function readMinibarMode(
  settings: Pick<SettingsService, 'getAllSettings'>,
  fullSize: Size,
): Promise<{ readonly size: Size; readonly query: { readonly minibarMode: string } }> {
  const answer = await settings.getAllSettings();
  const isMinibar = answer.success && Boolean(answer.data?.defaultMinibarMode);
  return { size: isMinibar ? MINIBAR_SIZE : fullSize, query: { minibarMode: String(isMinibar) } };
}
