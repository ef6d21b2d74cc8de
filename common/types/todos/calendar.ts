/** "upload" sends todos only, "download" fetches them only. It is stored as given, and any other text does neither. */
export type CalendarSyncDirection = 'bidirectional' | 'upload' | 'download' | (string & {});

export interface CalDAVAccount {
  readonly serverUrl: string;
  readonly username: string;
  /** In clear here, encrypted where it is stored. */
  readonly password: string;
}

export interface CalDAVConfig extends CalDAVAccount {
  readonly enabled: boolean;
  /** The chosen calendar; "" while there is none. */
  readonly calendarUrl: string;
  /** Whole minutes, as text. */
  readonly syncInterval: string;
  readonly syncDirection: CalendarSyncDirection;
}

export interface CalDAVStatus {
  /** Also while it is stopped until the user has confirmed its server. */
  readonly enabled: boolean;
  readonly syncing: boolean;
  /** When the last run without a failure ended, as ISO time. */
  readonly lastSync: string | null;
  /** Why the last run failed, wholly or in part. */
  readonly error: string | null;
  /** How many todos have a counterpart on the server. */
  readonly mappingCount: number;
  readonly calendarUrl: string;
}

/** A calendar as its server describes it. */
export interface CalDAVCalendar {
  readonly url: string;
  readonly displayName?: string;
  readonly ctag?: string;
  readonly description?: string;
  readonly timezone?: string;
}

export interface GoogleCalendarSettings {
  readonly enabled: boolean;
  /** "" while none is chosen. */
  readonly calendarId: string;
  /** Whole minutes, as text. */
  readonly syncInterval: string;
  readonly syncDirection: CalendarSyncDirection;
}

export interface GoogleCalendarConfig extends GoogleCalendarSettings {
  readonly connected: boolean;
}

export interface GoogleCalendarStatus {
  readonly enabled: boolean;
  readonly connected: boolean;
  readonly syncing: boolean;
  /** When the last run without a failure ended, as ISO time. */
  readonly lastSync: string | null;
  /** Why the last run failed, wholly or in part. */
  readonly error: string | null;
  readonly mappingCount: number;
  readonly calendarId: string;
}

export interface GoogleCalendarEntry {
  readonly id: string;
  readonly displayName: string;
  readonly description: string;
  readonly primary: boolean;
  readonly accessRole?: string;
  readonly backgroundColor?: string;
}

export interface CalendarSyncResult {
  /** When it began, as ISO time. */
  readonly timestamp: string;
  readonly localToRemote: number;
  readonly remoteToLocal: number;
  /** Events removed from Google Calendar. */
  readonly deleted?: number;
  /** Always 0. */
  readonly conflicts: number;
  /** One for each todo or item that failed and was skipped. */
  readonly errors: readonly string[];
}
