import type { SettingsService } from '../settings/SettingsService';

export type ShortcutSettings = Pick<SettingsService, 'getSettings' | 'setSetting'>;

/** Nothing when nothing is stored. Fails when it cannot be read, so that nobody writes over what is there. */
export async function readStored(settings: ShortcutSettings, key: string): Promise<unknown> {
  const answer = await settings.getSettings([key]);
  if (!answer.success) throw new Error(answer.error);
  return answer.data?.[key];
}

export async function store(
  settings: ShortcutSettings,
  key: string,
  value: object,
  description?: string,
): Promise<void> {
  const answer = await settings.setSetting(key, value, 'json', description);
  if (!answer.success) throw new Error(answer.error);
}
