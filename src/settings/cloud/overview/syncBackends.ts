import type { SyncServiceStatus } from '../../../../common/types/sync/syncService';
import type {
  CalDAVConfig,
  CalDAVStatus,
  GoogleCalendarConfig,
  GoogleCalendarStatus,
} from '../../../../common/types/todos/calendar';
import { askChannel } from '../../../api/bridge';
import { dataOf } from '../../../api/requireData';

/** What the core knows of the three services. A calendar service that could not tell is left out. */
export interface SyncBackends {
  readonly nutcloud?: SyncServiceStatus;
  readonly googleCal?: GoogleCalendarConfig;
  readonly googleCalStatus?: GoogleCalendarStatus;
  readonly caldav?: CalDAVConfig;
  readonly caldavStatus?: CalDAVStatus;
}

/** Asks the core only, never a server. */
export async function readSyncBackends(): Promise<SyncBackends> {
  return {
    nutcloud: (await appBridge.sync.getStatus()).v3,
    googleCal: dataOf(await askChannel('google-calendar:get-config')),
    googleCalStatus: dataOf(await askChannel('google-calendar:get-status')),
    caldav: dataOf(await askChannel('caldav:get-config')),
    caldavStatus: dataOf(await askChannel('caldav:get-status')),
  };
}
