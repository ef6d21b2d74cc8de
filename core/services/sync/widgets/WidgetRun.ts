import type { WidgetDAO } from '../../../dao/WidgetDAO';
import type { AgreedRecords } from './AgreedRecords';
import type { WidgetIndexEntry } from './entries';
import type { WidgetFolder } from './WidgetFolder';
import type { Kind } from './widgetIndex';

export interface WidgetSyncStats {
  uploaded: number;
  downloaded: number;
  errors: number;
  readonly errorDetails: string[];
  /** A widget or an instance was written here. */
  changed: boolean;
}

/** What the steps of one run share. */
export interface WidgetRun {
  readonly dao: WidgetDAO;
  readonly folder: WidgetFolder;
  readonly agreed: AgreedRecords;
  readonly stats: WidgetSyncStats;
  /** Call it when the database has what the server's entry tells of: from then on, a difference was made here. */
  readonly onTakenIn: (kind: Kind, id: string, entry: WidgetIndexEntry) => void;
  readonly onDataChanged: (instanceId: string) => void;
}
