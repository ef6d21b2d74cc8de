import { TOO_LARGE_OR_DAMAGED } from '../limits';

/** About a file that is cut off or garbled, its reader has nothing to say that a person could use. */
export function failAsDamaged(cause: unknown): never {
  if (cause instanceof Error && cause.message === TOO_LARGE_OR_DAMAGED) throw cause;
  throw new Error(TOO_LARGE_OR_DAMAGED, { cause });
}
