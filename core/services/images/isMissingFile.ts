import { errorCode } from '../../utils/codedError';

/** Whether a file operation failed only because there is no such file. */
export function isMissingFile(error: unknown): boolean {
  return errorCode(error) === 'ENOENT';
}
