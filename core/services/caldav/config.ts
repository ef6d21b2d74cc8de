import { trimTexts } from '../../../common/trimTexts';
import type { CalDAVConfig } from '../../../common/types/todos/calendar';
import type { SettingDAO } from '../../dao/SettingDAO';
import { decryptValue, encryptOrKeep, isUnreadable } from '../../utils/secrets/secureValue';
import { DEFAULTS, readText } from '../calendars/storedSettings';

/** The servers that the password was entered for. With this ending it stays on the device, as the password does. */
const SERVERS_KEY = 'caldav_servers_of_credential';

/**
 * The addresses travel with the synchronised settings, so whoever can write to the sync folder can change them. The
 * password and the todos go only to servers that the user has saved on this computer.
 */
export function isSavedHere(settings: SettingDAO): boolean {
  // Saving alone vouches for nothing: a switch saves back whatever it has read. Entering the password does.
  if (!readText(settings, 'caldav_password')) return false;
  const saved = readText(settings, SERVERS_KEY);
  return saved === undefined || saved === readServers(settings);
}

/** The user has it on, and another computer has sent the address of another server. */
export function hasForeignServer(settings: SettingDAO): boolean {
  const isOn = readText(settings, 'caldav_enabled') === '1' && Boolean(readText(settings, 'caldav_password'));
  return isOn && !isSavedHere(settings);
}

export function readConfig(settings: SettingDAO): CalDAVConfig {
  const read = (name: string) => readText(settings, `caldav_${name}`);
  const isTrusted = isSavedHere(settings);
  const [serverUrl = '', calendarUrl = ''] = [read('server_url'), read('calendar_url')];
  return {
    // Earlier editions synchronised the switch, but never the password.
    enabled: isTrusted && read('enabled') === '1',
    serverUrl,
    username: read('username') ?? '',
    password: isTrusted ? decryptValue(read('password')) : '',
    // The form shows the server's address alone. A calendar elsewhere would get the password unseen.
    calendarUrl: isTrusted || toServers(calendarUrl) === toServers(serverUrl) ? calendarUrl : '',
    syncInterval: read('sync_interval') ?? DEFAULTS.syncInterval,
    syncDirection: read('sync_direction') ?? DEFAULTS.syncDirection,
  };
}

/** The keyring may be open at the next start. */
export function hasUnreadablePassword(settings: SettingDAO): boolean {
  return isUnreadable(readText(settings, 'caldav_password') ?? '');
}

export function writeConfig(settings: SettingDAO, { password, ...entered }: Partial<CalDAVConfig>): void {
  const config = trimTexts(entered);
  const keepsPassword = !password && hasUnreadablePassword(settings);
  const former = readText(settings, SERVERS_KEY) ?? readServers(settings);
  settings.setMultiple({
    caldav_enabled: { value: config.enabled ? '1' : '0' },
    caldav_server_url: { value: config.serverUrl ?? '' },
    caldav_username: { value: config.username ?? '' },
    caldav_password: { value: encryptOrKeep(password, readText(settings, 'caldav_password') ?? '') },
    caldav_calendar_url: { value: config.calendarUrl ?? '' },
    caldav_sync_interval: { value: config.syncInterval || DEFAULTS.syncInterval },
    caldav_sync_direction: { value: config.syncDirection || DEFAULTS.syncDirection },
    // A password that is kept unread belongs to the servers of before.
    [SERVERS_KEY]: { value: keepsPassword ? former : toServers(config.serverUrl, config.calendarUrl) },
  });
}

function readServers(settings: SettingDAO): string {
  return toServers(readText(settings, 'caldav_server_url'), readText(settings, 'caldav_calendar_url'));
}

function toServers(...addresses: readonly (string | undefined)[]): string {
  return addresses
    .map((address = '') => (URL.canParse(address) ? new URL(address).origin : address))
    .join(' ');
}
