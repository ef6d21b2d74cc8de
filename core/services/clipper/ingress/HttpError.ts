import { CodedError } from '../../../utils/codedError';

/** A refusal, with the status under which it is answered. */
export class HttpError extends CodedError {
  constructor(
    readonly status: number,
    message: string,
    code = 'ERROR',
  ) {
    super(code, message);
    this.name = 'HttpError';
  }
}
