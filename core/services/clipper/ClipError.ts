import { CodedError } from '../../utils/codedError';

type ClipErrorCode =
  'INVALID_URL' | 'FETCH_FAILED' | 'UNSUPPORTED' | 'NO_CONTENT' | 'TOO_LARGE' | 'SAVE_FAILED';

/** Its message is shown to the user as it is. */
export class ClipError extends CodedError {
  constructor(code: ClipErrorCode, message: string) {
    super(code, message);
    this.name = 'ClipError';
  }
}

export const tooLarge = () => new ClipError('TOO_LARGE', '剪藏内容过大');

const MOST_CHARS = 2 * 1024 * 1024;

const PICTURE_DATA = /\(data:image\/[^()\s]*/g;

/** Pictures that a page carries in itself don't count: they become files. */
export function checkLength(markdown: string): void {
  if (markdown.length <= MOST_CHARS) return;
  if (markdown.replace(PICTURE_DATA, '').length > MOST_CHARS) throw tooLarge();
}
