/** What an answer says about something that was thrown. */
export function errorMessage(error: unknown): string {
  return error instanceof Error ? error.message : String(error);
}

/** A failed request tells its reason only in its cause. */
export function messageWithCause(error: unknown): string {
  const cause = error instanceof Error && error.cause ? ` (${errorMessage(error.cause)})` : '';
  return errorMessage(error) + cause;
}
