import type { WidgetDAO } from '../../../dao/WidgetDAO';
import type { WidgetFolder } from './WidgetFolder';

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
  readonly stats: WidgetSyncStats;
  readonly onDataChanged: (instanceId: string) => void;
}
