export type AutomationRepeat = 'once' | 'daily' | 'weekdays' | 'weekly' | 'monthly';

/** Work that the assistant does by itself at a given time. Times are milliseconds since the epoch. */
export interface AutomationTask {
  /** Also the id of the conversation in which it runs. */
  readonly id: string;
  readonly title: string;
  /** What to do when the time has come. */
  readonly prompt: string;
  readonly repeat: AutomationRepeat;
  /** `Number.MAX_SAFE_INTEGER` once a task that runs a single time has begun. */
  readonly nextRunAt: number;
  /** The day that a monthly task returns to after shorter months. */
  readonly dayOfMonth: number;
  readonly createdAt: number;
  readonly lastRunAt: number | null;
  /** "skipped" when the program was closed for too long. */
  readonly lastStatus: 'running' | 'done' | 'failed' | 'skipped' | null;
  /** A task that runs a single time has begun. */
  readonly finished?: true;
}
