import { notifyError } from '../../ui/notify/notify';

/** The user gets the short text, the console the cause. */
export function showFailure(text: string, cause: unknown): void {
  console.error(text, cause);
  notifyError(text);
}
