/**
 * Whether the target holds text; a number input, whose `selectionStart` is null, counts through
 * `:read-write`.
 */
export function isTextField(target: EventTarget | null | undefined): boolean {
  if (target instanceof HTMLInputElement && target.selectionStart !== null) return true; // It may be read-only.
  return target instanceof Element && target.matches('textarea, :read-write');
}
