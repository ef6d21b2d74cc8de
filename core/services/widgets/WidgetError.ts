/*
 * Gives widget failures a fixed code beside their message: the class narrows the codes that a
 * `CodedError` may carry, and `orNotFound` turns an absent lookup result into a thrown one, so
 * that callers go on with a value.
 */
import { CodedError } from '../../utils/codedError';

/** Widgets tell failures apart by these, so they never change. */
type WidgetErrorCode =
  | 'NOT_FOUND'
  | 'CONFLICT'
  | 'INVALID_CODE'
  | 'INVALID_MANIFEST'
  | 'INVALID_NAME'
  | 'INVALID_COLLECTION'
  | 'INVALID_PARAMS'
  | 'UNKNOWN_METHOD'
  | 'PREVIEW_ONLY'
  | 'PERMISSION_DENIED'
  | 'PERMISSION_REQUIRED'
  | 'QUOTA_EXCEEDED'
  | 'TOO_MANY'
  | 'TOO_LARGE'
  | 'SAVE_FAILED'
  | 'AI_UNAVAILABLE'
  | 'AI_FAILED'
  | 'AI_BAD_JSON'
  | 'NETWORK_APPROVAL_REQUIRED'
  | 'NET_INVALID'
  | 'NET_INSECURE'
  | 'NET_HOST_NOT_ALLOWED'
  | 'NET_DNS_FAILED'
  | 'NET_PRIVATE_ADDRESS'
  | 'NET_RATE_LIMITED'
  | 'NET_REQUEST_TOO_LARGE'
  | 'NET_RESPONSE_TOO_LARGE'
  | 'NET_BAD_JSON'
  | 'NET_TIMEOUT'
  | 'NET_FAILED'
  | 'NET_TOO_MANY_REDIRECTS';

export class WidgetError extends CodedError {
  constructor(code: WidgetErrorCode, message: string) {
    super(code, message);
    this.name = 'WidgetError';
  }
}

/**
 * Only null and undefined count as absent; an empty string, 0 or false is returned as it is.
 */
export function orNotFound<Found>(found: Found | null | undefined, message: string): Found {
  if (found === null || found === undefined) throw new WidgetError('NOT_FOUND', message);
  return found;
}
