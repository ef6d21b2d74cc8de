import { RepeatUtils } from '../../../utils/repeatUtils';
import { markStoredTime } from '../../../utils/time/storedTime';

/** A due date as the model gives it, too: it knows no other clock. */
export function onUsersClock<Time extends string | null | undefined>(time: Time): Time | string {
  return time && RepeatUtils.toLocalNaive(time);
}

/** The same for the moment of a change. */
export function changeOnUsersClock(time: string | null | undefined) {
  return onUsersClock(time && markStoredTime(time));
}
