import { inOneLine } from '../../../common/cutText';
import type { SwitchedOff, SwitchedOffService } from '../../../common/types/files/backup';
import type { SettingRecords } from '../../../common/types/system/setting';
import type { SettingDAO } from '../../dao/SettingDAO';
import { isEnabledSetting } from '../../utils/isEnabledSetting';
import { decryptValue, isEncryptedValue } from '../../utils/secrets/secureValue';
import { PROVIDERS } from '../aiService/providers';
import { isPortableSetting } from '../sync/storage/syncableSettings';

/** Something that sends the user's texts or speech away, by its settings. */
interface OutwardService {
  readonly name: SwitchedOffService;
  readonly toggle: string;
  /** Where they go, or on whose account. */
  readonly address: readonly string[];
  /** That one of them which names a server. */
  readonly server?: string;
  /** Only this computer can read those that were entered here. */
  readonly secrets: readonly string[];
  readonly others?: readonly string[];
  /** How it works, and what it last found: as it is here, also with a backup of this computer. */
  readonly ways?: readonly string[];
  /** They begin with it, unasked. */
  readonly followers?: readonly string[];
}

const TASKS = 'ai_automations';

const SERVICES: readonly OutwardService[] = [
  {
    name: 'assistant',
    toggle: 'ai_enabled',
    address: ['ai_provider', 'ai_api_url'],
    server: 'ai_api_url',
    secrets: ['ai_api_key', ...PROVIDERS.map(({ id }) => `ai_${id}_api_key`)],
    others: [
      ...['ai_api_format', 'ai_model', 'ai_temperature_enabled', 'ai_vision_enabled', TASKS],
      ...PROVIDERS.map(({ id }) => `ai_${id}_model`),
    ],
    followers: ['ai_auto_title_enabled', 'ai_auto_tags_enabled'],
  },
  {
    name: 'webSearch',
    toggle: 'web_search_enabled',
    address: ['web_search_provider', 'web_search_api_url'],
    server: 'web_search_api_url',
    secrets: ['web_search_api_key', 'web_search_vevidudo_api_key', 'web_search_custom_api_key'],
  },
  {
    name: 'speech',
    toggle: 'stt_enabled',
    address: ['stt_provider', 'stt_volc_appid'],
    secrets: ['stt_volc_token'],
    others: ['stt_language', 'stt_volc_resource_id'],
  },
  {
    name: 'caldav',
    toggle: 'caldav_enabled',
    address: ['caldav_server_url', 'caldav_calendar_url', 'caldav_username'],
    server: 'caldav_server_url',
    secrets: ['caldav_password'],
    others: ['caldav_servers_of_credential'],
    ways: [
      ...['caldav_sync_direction', 'caldav_sync_interval'],
      ...['caldav_item_addresses', 'caldav_calendar_states'],
    ],
  },
  {
    name: 'googleCalendar',
    toggle: 'google_calendar_enabled',
    address: ['google_calendar_calendar_id'],
    secrets: ['google_calendar_access_token', 'google_calendar_refresh_token'],
    others: ['google_calendar_expiry_date', 'google_calendar_last_sync'],
    ways: [
      ...['google_calendar_sync_direction', 'google_calendar_sync_interval'],
      'google_calendar_event_records',
    ],
  },
  {
    name: 'proxy',
    toggle: 'proxy_enabled',
    address: ['proxy_protocol', 'proxy_host', 'proxy_port'],
    server: 'proxy_host',
    secrets: [],
    others: ['proxy_username'],
  },
];

/**
 * Settings out of a backup may be a stranger's, and then say where the user's next notes are sent. What sends them stays on
 * only where this computer has sent them before. Answers what was switched off, or would lead elsewhere once it is on.
 */
export function settleOutwardServices(restored: SettingDAO, own: SettingDAO): readonly SwitchedOff[] {
  return SERVICES.filter((service) => settle(service, restored, own)).map(({ name, server = '' }) => ({
    name,
    address: inOneLine(textOf(restored.getMultiple([server]), server)),
  }));
}

function settle(service: OutwardService, restored: SettingDAO, own: SettingDAO): boolean {
  const { toggle, address, server = '', secrets, others = [], ways = [], followers = [] } = service;
  restored.setMultiple(own.getMultiple(ways));
  // The program encrypts each one, so a plain one was put there to make the rest work.
  for (const key of secrets) if (!isEncryptedValue(restored.get(key)?.value)) restored.delete(key);

  const keys = [toggle, ...address, ...secrets, ...others];
  const [given, ours] = [restored.getMultiple(keys), own.getMultiple(keys)];
  const isSameAddress = address.every((key) => !(key in given) || textOf(given, key) === textOf(ours, key));
  // A backup that has left the computer says nothing of this, so all stays as it is here.
  if (isSameAddress && Object.keys(given).every((key) => isPortableSetting(key))) {
    restored.setMultiple(ours);
    return false;
  }
  // An address alone may be left from a backup that was restored before. Some servers at home need no password.
  const hasSecret = (settings: SettingRecords) =>
    secrets.some((key) => decryptValue(textOf(settings, key)) !== '');
  const isOurs = hasSecret(given) || (isEnabledSetting(ours[toggle]?.value) && !hasSecret(ours));
  if ((isSameAddress && isOurs) || textOf(given, 'stt_provider') === 'offline') return false;

  restored.deleteMultiple([toggle, ...followers]);
  // Whoever switches it on later has to know of the address, too.
  return isInUse(service, given) || (!isSameAddress && textOf(given, server) !== '');
}

function isInUse({ toggle, address }: OutwardService, given: SettingRecords): boolean {
  // They would begin with the assistant, whoever switches it on.
  if (!['', '[]'].includes(textOf(given, TASKS))) return true;
  if (toggle in given) return isEnabledSetting(given[toggle]?.value);
  return address.some((key) => textOf(given, key) !== '');
}

function textOf(settings: SettingRecords, key: string): string {
  return String(settings[key]?.value ?? '');
}
