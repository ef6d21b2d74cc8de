import type { Failure } from '../../../../common/types/result';
import type { Proposal } from './PendingActionStore';

/** The model reads it and can correct its call in the same turn. */
export function refusal(error: string): Failure {
  return { success: false, error };
}

/** For proposals that bring their own word to the model. */
export function withoutHint({
  confirmationHint: _hint,
  ...card
}: Proposal): Omit<Proposal, 'confirmationHint'> {
  return card;
}
