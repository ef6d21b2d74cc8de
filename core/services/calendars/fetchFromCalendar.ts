import { getInstance } from '../../dao/DatabaseManager';
import type { FetchOptions } from '../../shell';
import { errorCode } from '../../utils/codedError';
import { fetchAtHome, type Home } from '../../utils/fetchAtHome';
import { isHtml, WebPageError } from '../../utils/webPage';

const NO_ANSWER: readonly unknown[] = [
  'ECONNREFUSED',
  'ETIMEDOUT',
  'UND_ERR_CONNECT_TIMEOUT',
  'UND_ERR_HEADERS_TIMEOUT',
];

/** The callers know what to advise. */
export class UnreachableError extends Error {
  constructor() {
    super('无法连接到服务器，请检查网络或代理设置');
  }
}

/** `fetch` through the proxy. */
export async function fetchFromCalendar(
  url: string | URL,
  options: FetchOptions,
  home?: Home,
): Promise<Response> {
  try {
    const response = await fetchAtHome(url, options, home);
    // What is written next belongs to this answer, as the name of a new item to its todo.
    await getInstance().whenWritable(() => undefined);
    // After a write only a body counts, which some servers leave out under this type.
    if (response.status === 200 && isHtml(response) && options.method !== 'PUT') throw new WebPageError();
    return response;
  } catch (error) {
    const code = error instanceof Error ? errorCode(error.cause) : undefined;
    if (NO_ANSWER.includes(code)) throw new UnreachableError();
    throw error;
  }
}
