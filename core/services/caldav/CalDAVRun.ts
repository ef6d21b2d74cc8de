import type { TodoRecord } from '../../../common/types/todos/todo';
import type { TodoDAO } from '../../dao/TodoDAO';
import type { SyncMappings } from '../calendars/SyncMappings';
import type { TodosAtStart } from '../calendars/TodosAtStart';
import type { CalDAVClient } from './CalDAVClient';
import type { ItemFormat } from './ItemFormat';
import type { ItemRecords } from './ItemRecords';
import type { TodosWithoutItem } from './TodosWithoutItem';

/** What the steps of one run work with. */
export interface CalDAVRun {
  readonly client: CalDAVClient;
  readonly calendarUrl: string;
  readonly format: ItemFormat;
  readonly todos: TodoDAO;
  readonly atStart: TodosAtStart;
  readonly mappings: SyncMappings;
  readonly records: ItemRecords;
  readonly withoutItem: TodosWithoutItem;
  /** Repeating todos whose items were ticked elsewhere, and are to stand for the next day. */
  readonly tickedElsewhere: TodoRecord[];
  /** What could not be brought across, for the user. The run goes on without it. */
  readonly errors: string[];
  readonly onTodosChanged: () => void;
}
