import { errorMessage } from '../../../common/errorMessage';
import { isRecord } from '../../../common/isRecord';
import type { FetchOptions } from '../../shell';
import { ForeignServerError, fetchAtHome, type Home } from '../../utils/fetchAtHome';
import { isHtml, WebPageError } from '../../utils/webPage';

const TIME_OUTS: readonly unknown[] = ['UND_ERR_CONNECT_TIMEOUT', 'UND_ERR_HEADERS_TIMEOUT', 'TimeoutError'];

/** `fetch` through the proxy. A failure says its reason in its message, where "fetch failed" alone would stand. */
export async function fetchFromCalendar(
  url: string | URL,
  options: FetchOptions,
  home?: Home,
): Promise<Response> {
  try {
    const response = await fetchAtHome(url, options, home);
    // After a write only a body counts, which some servers leave out under this type.
    if (response.status === 200 && isHtml(response) && options.method !== 'PUT') throw new WebPageError();
    return response;
  } catch (error) {
    if (error instanceof ForeignServerError || error instanceof WebPageError) throw error;
    const reason = error instanceof Error && error.cause ? error.cause : error;
    const { code, name } = isRecord(reason) ? reason : { code: undefined, name: undefined };
    const shownCode = TIME_OUTS.includes(code) || TIME_OUTS.includes(name) ? 'ETIMEDOUT' : code;
    // For a server that can't be reached there is a sentence in place of the library's words.
    const message = errorMessage(errorMessage(error) === 'fetch failed' ? reason : error);
    const isMissing = typeof shownCode === 'string' && !message.includes(shownCode);
    throw new Error(isMissing ? `${shownCode} ${message}`.trim() : message);
  }
}
