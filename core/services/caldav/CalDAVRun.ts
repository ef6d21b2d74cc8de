import type { TodoDAO } from '../../dao/TodoDAO';
import type { SyncMappings } from '../calendars/SyncMappings';
import type { TodosAtStart } from '../calendars/TodosAtStart';
import type { CalDAVClient } from './CalDAVClient';
import type { ForeignItems } from './ForeignItems';
import type { ItemFormat } from './ItemFormat';

/** What the steps of one run work with. */
export interface CalDAVRun {
  readonly client: CalDAVClient;
  readonly calendarUrl: string;
  readonly format: ItemFormat;
  readonly todos: TodoDAO;
  readonly atStart: TodosAtStart;
  readonly mappings: SyncMappings;
  readonly foreignItems: ForeignItems;
  readonly onTodosChanged: () => void;
}
