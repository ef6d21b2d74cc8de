import { isRecord } from '../../../common/isRecord';
import { jsonOrNothing } from '../../utils/jsonOrNothing';
import { fetchFromCalendar } from '../calendars/fetchFromCalendar';

export type Answer = Readonly<Record<string, unknown>>;

/** Google has answered with a failure. */
export class GoogleError extends Error {
  constructor(
    message: string,
    /** The HTTP status. */
    readonly code: number,
    readonly body = '',
  ) {
    super(message);
  }
}

export function hasStatus(error: unknown, ...statuses: readonly number[]): error is GoogleError {
  return error instanceof GoogleError && statuses.includes(error.code);
}

export async function askGoogle(url: string, options: RequestInit): Promise<Answer> {
  const response = await fetchFromCalendar(url, options);
  const body = await response.text();
  const answer = body ? jsonOrNothing(body) : {};
  if (!response.ok) {
    // Google says "too many requests" with 403 as well, and that must not pass for a lost authorization.
    const status = response.status === 403 && /rateLimitExceeded/i.test(body) ? 429 : response.status;
    const reason = reasonIn(answer) ?? response.statusText;
    throw new GoogleError(`Google 没有完成请求（HTTP ${status}: ${reason}）`, status, body);
  }
  if (!isRecord(answer)) throw new Error('Google 的响应无法识别');
  return answer;
}

export function textOf(value: unknown): string | undefined {
  return typeof value === 'string' && value ? value : undefined;
}

/** The calendar describes a failure in a record, the token endpoint names it. */
function reasonIn(answer: unknown): string | undefined {
  if (!isRecord(answer)) return undefined;
  return textOf(isRecord(answer.error) ? answer.error.message : answer.error);
}
