import type { Failure } from '../../../../common/types/result';
import { NOT_WRITTEN, type Proposal } from './PendingActionStore';

/** The model reads it and can correct its call in the same turn. */
export function refusal(error: string): Failure {
  return { success: false, error };
}

/** For proposals that say themselves whether they may be made again. */
export function withShortHint(card: Proposal): Proposal {
  return { ...card, confirmationHint: NOT_WRITTEN };
}
