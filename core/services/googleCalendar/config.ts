/*
 * Reads and writes the Google Calendar settings and tokens, all stored as text under keys that
 * begin with google_calendar_. Tokens are encrypted on the way in and decrypted on the way out, so
 * callers handle plain ones. The two groups are written apart: writeConfig touches no token and
 * writeTokens no setting, while forgetAuthorization clears the tokens and switches the sync off.
 */
import type { GoogleCalendarConfig, GoogleCalendarSettings } from '../../../common/types/todos/calendar';
import type { SettingDAO } from '../../dao/SettingDAO';
import { decryptValue, encryptValue, isUnreadable } from '../../utils/secrets/secureValue';
import { DEFAULTS, readText } from '../calendars/storedSettings';
import type { Tokens } from './OAuthClient';

export function readConfig(settings: SettingDAO): GoogleCalendarConfig {
  return {
    enabled: read(settings, 'enabled') === '1',
    calendarId: read(settings, 'calendar_id'),
    syncInterval: read(settings, 'sync_interval') || DEFAULTS.syncInterval,
    syncDirection: read(settings, 'sync_direction') || DEFAULTS.syncDirection,
    connected: decryptValue(read(settings, 'access_token')) !== '',
  };
}

export function writeConfig(settings: SettingDAO, config: Partial<GoogleCalendarSettings>): void {
  // Fields left out aren't kept as they were: { enabled: true } alone also empties the calendar id
  // and puts interval and direction back to their defaults.
  settings.setMultiple({
    google_calendar_enabled: { value: config.enabled ? '1' : '0' },
    google_calendar_calendar_id: { value: config.calendarId || '' },
    google_calendar_sync_interval: { value: config.syncInterval || DEFAULTS.syncInterval },
    google_calendar_sync_direction: { value: config.syncDirection || DEFAULTS.syncDirection },
  });
}

/** Whether runs can come by themselves. */
export function isComplete({ enabled, connected, calendarId }: GoogleCalendarConfig): boolean {
  return enabled && connected && calendarId !== '';
}

/** Of an account that is connected. */
export function hasUnreadableToken(settings: SettingDAO): boolean {
  return isUnreadable(read(settings, 'access_token'));
}

export function readTokens(settings: SettingDAO): Tokens | undefined {
  const accessToken = decryptValue(read(settings, 'access_token'));
  // The access token decides: without it, a stored refresh token isn't even read.
  if (!accessToken) return undefined;
  // An expiry stored as empty text parses to NaN and so becomes undefined, like one that was never
  // known.
  return {
    accessToken,
    refreshToken: decryptValue(read(settings, 'refresh_token')) || undefined,
    expiryDate: Number.parseInt(read(settings, 'expiry_date'), 10) || undefined,
  };
}

/** Without a new refresh token the earlier one stays. */
export function writeTokens(settings: SettingDAO, { accessToken, refreshToken, expiryDate }: Tokens): void {
  // A missing refresh token spreads into no key at all. A missing expiry does overwrite the old
  // one, which belonged to the former access token.
  settings.setMultiple({
    google_calendar_access_token: { value: encryptValue(accessToken) },
    ...(refreshToken && { google_calendar_refresh_token: { value: encryptValue(refreshToken) } }),
    google_calendar_expiry_date: { value: String(expiryDate ?? '') },
  });
}

/** The chosen calendar stays for the next connection. */
export function forgetAuthorization(settings: SettingDAO): void {
  settings.setMultiple({
    google_calendar_enabled: { value: '0' },
    google_calendar_access_token: { value: '' },
    google_calendar_refresh_token: { value: '' },
    google_calendar_expiry_date: { value: '' },
  });
}

/**
 * A setting that was never stored reads as empty text. The writers spell their keys out in full,
 * so a renamed key must change in both places.
 */
function read(settings: SettingDAO, name: string): string {
  return readText(settings, `google_calendar_${name}`) ?? '';
}
