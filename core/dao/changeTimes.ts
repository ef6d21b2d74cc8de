import type { StoredTime } from '../../common/types/stored';

export interface ChangeTimes {
  readonly now: StoredTime;
  /** Otherwise the time of the last change stays, unless a new one is given. */
  readonly stampsChange: boolean;
}
