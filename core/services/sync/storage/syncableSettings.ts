import { isEncryptedValue } from '../../../utils/secrets/secureValue';
import { PROVIDERS } from '../../aiService/providers';

/** These belong to this computer's own keys, network or screen. In lower case. */
export const DEVICE_LOCAL_SETTING_KEYS: ReadonlySet<string> = new Set([
  ...['ai_enabled', 'ai_provider', 'ai_api_url', 'ai_api_format', 'ai_model', 'ai_temperature_enabled'],
  ...['ai_vision_enabled', 'ai_api_key', 'ai_automations'],
  ...PROVIDERS.map(({ id }) => `ai_${id}_model`),
  ...['web_search_enabled', 'web_search_provider', 'web_search_api_url', 'web_search_api_key'],
  ...['desktop_widgets', 'desktop_widgets_restore', 'desktop_widgets_appearance'],
  ...[
    'stt_enabled',
    'stt_provider',
    'stt_language',
    'stt_volc_appid',
    'stt_volc_resource_id',
    'stt_volc_token',
  ],
  ...['caldav_password', 'google_calendar_access_token', 'google_calendar_refresh_token'],
  ...['google_calendar_expiry_date', 'google_calendar_last_sync'],
  ...['proxy_enabled', 'proxy_protocol', 'proxy_host', 'proxy_port', 'proxy_username'],
  ...['window_x', 'window_y', 'window_width', 'window_height'],
  ...['autolaunch', 'mcpenabled', 'trash_retention_since', 'trash_retention_in_force', 'database_opening'],
  ...['sync_manifest_mark', 'sync_widgets_mark', 'sync_widget_records_mark'],
  ...['sync_settings_mark', 'sync_agreed_folder'],
]);

const SECRET_KEY = /_(api_key|password|access_token|refresh_token|secret|credential)$/;

/** They name todos by their rows, which differ on every device. A backup, which keeps the rows, keeps them too. */
const CALENDAR_BOOKKEEPING: ReadonlySet<string> = new Set([
  'caldav_sync_mappings',
  'caldav_item_addresses',
  'caldav_calendar_states',
  'caldav_last_sync',
  'google_calendar_sync_mappings',
  'google_calendar_event_records',
]);

/** Each computer has its own login to a calendar: switched on without one it would fail. */
const CALENDAR_SWITCHES: ReadonlySet<string> = new Set(['caldav_enabled', 'google_calendar_enabled']);

/** The bookmarks in it name notes by their rows. */
const ONLY_IN_BACKUPS = 'words_of_pages';

/** Whether a setting may leave the device at all. */
export function isSyncableSetting(key: string, value: unknown = ''): boolean {
  const name = key.trim().toLowerCase();
  return !DEVICE_LOCAL_SETTING_KEYS.has(name) && !SECRET_KEY.test(name) && !isEncryptedValue(value);
}

/** Whether a backup that leaves the computer holds it. */
export function isPortableSetting(key: string, value: unknown = ''): boolean {
  return isSyncableSetting(key, value) && !CALENDAR_SWITCHES.has(key);
}

/** Whether only earlier editions synchronise it. */
export function isFormerlyShared(key: string): boolean {
  return CALENDAR_SWITCHES.has(key) || CALENDAR_BOOKKEEPING.has(key);
}

/** Whether the synchronisation reads and writes it. */
export function isSharedSetting(key: string, value: unknown): boolean {
  return isSyncableSetting(key, value) && !isFormerlyShared(key) && key !== ONLY_IN_BACKUPS;
}
