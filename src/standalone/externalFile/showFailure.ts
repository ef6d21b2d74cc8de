import { notifyFailure } from '../../ui/notify/notify';

/** With the reason, which often says what the user can do. */
export function showFailure(text: string, cause: unknown): void {
  console.error(text, cause);
  notifyFailure(cause, text);
}
