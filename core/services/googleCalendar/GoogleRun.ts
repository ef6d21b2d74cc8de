import type { TodoRecord } from '../../../common/types/todos/todo';
import type { TodoDAO } from '../../dao/TodoDAO';
import type { DescriptionFormat } from '../calendars/DescriptionFormat';
import type { SyncMappings } from '../calendars/SyncMappings';
import type { TodosAtStart } from '../calendars/TodosAtStart';
import type { CalendarApi } from './CalendarApi';
import type { EventRecords } from './EventRecords';
import type { TimeLimits } from './surroundings';

/** What the steps of one run work with. */
export interface GoogleRun {
  readonly api: CalendarApi;
  readonly calendarId: string;
  readonly limits: TimeLimits;
  readonly descriptions: DescriptionFormat;
  readonly todos: TodoDAO;
  readonly atStart: TodosAtStart;
  readonly mappings: SyncMappings;
  /** The todos of which the database knows no event, by the id that this would have. */
  readonly withoutEvent: ReadonlyMap<string, TodoRecord>;
  readonly records: EventRecords;
  /** The titles of the new events that Google hasn't confirmed yet, by their todos. They may outlast a run. */
  readonly openInserts: Map<number, string>;
  /** What could not be brought across, for the user. The run goes on without it. */
  readonly errors: string[];
  readonly onTodosChanged: () => void;
}
