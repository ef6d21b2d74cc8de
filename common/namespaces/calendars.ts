import { ask, request } from '../bridgeMembers';
import type { ResultEnvelope } from '../types/result';
import type {
  CalDAVAccount,
  CalDAVCalendar,
  CalDAVConfig,
  CalDAVStatus,
  CalendarSyncResult,
  GoogleCalendarConfig,
  GoogleCalendarEntry,
  GoogleCalendarSettings,
  GoogleCalendarStatus,
} from '../types/todos/calendar';

/** Todos on a CalDAV server. */
export const caldavRequests = {
  getConfig: ask('caldav:get-config')<() => ResultEnvelope<CalDAVConfig>>(),
  getStatus: ask('caldav:get-status')<() => ResultEnvelope<CalDAVStatus>>(),
  saveConfig: request('caldav:save-config')<(config: CalDAVConfig) => ResultEnvelope>(),
  testConnection:
    ask('caldav:test-connection')<
      (
        account: CalDAVAccount,
      ) => ResultEnvelope<{ readonly connected: true; readonly calendars: readonly CalDAVCalendar[] }>
    >(),
  sync: request('caldav:sync')<() => ResultEnvelope<CalendarSyncResult>>(),
} as const;

/**
 * Shared by `listCalendars` and both ways of granting access, so a page can offer the calendars as
 * soon as access is granted, without asking for them again.
 */
interface GoogleCalendars {
  readonly calendars: readonly GoogleCalendarEntry[];
}

/** Todos in Google Calendar. */
export const googleCalendarRequests = {
  getConfig: ask('google-calendar:get-config')<() => ResultEnvelope<GoogleCalendarConfig>>(),
  getStatus: ask('google-calendar:get-status')<() => ResultEnvelope<GoogleCalendarStatus>>(),
  saveConfig: request('google-calendar:save-config')<(config: GoogleCalendarSettings) => ResultEnvelope>(),
  listCalendars: ask('google-calendar:list-calendars')<() => ResultEnvelope<GoogleCalendars>>(),
  /** Sends the user to the browser and answers once access has been granted. */
  startAuth: request('google-calendar:start-auth')<() => ResultEnvelope<GoogleCalendars>>(),
  /** The same with a code that the user brings back by hand. */
  completeAuth: request('google-calendar:complete-auth')<
    (code: string) => ResultEnvelope<GoogleCalendars & { readonly connected: true }>
  >(),
  disconnect: request('google-calendar:disconnect')<() => ResultEnvelope>(),
  sync: request('google-calendar:sync')<() => ResultEnvelope<CalendarSyncResult>>(),
} as const;
