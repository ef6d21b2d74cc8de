/*
 * Loads a web page and returns its HTML together with the address at which it was finally found.
 * The answer is checked for status, media type and size before it is decoded, and plain text is
 * wrapped so that callers get HTML in either case. Whatever fails while loading leaves as a
 * `ClipError`.
 */
import { messageWithCause } from '../../../common/errorMessage';
import { escapeTextBetweenTags } from '../../../common/escapeTextBetweenTags';
import { readLimitedBody } from '../../utils/readLimitedBody';
import { ClipError, tooLarge } from './ClipError';
import { decodePage } from './decodePage';
import { DownloadTimeout, download, readMediaType } from './download';

const MAX_PAGE_BYTES = 20 * 1024 * 1024;
/** Many sites show their articles only to browsers. */
const HEADERS = {
  'User-Agent':
    'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/130.0 Safari/537.36',
  Accept: 'text/html,application/xhtml+xml;q=0.9,*/*;q=0.8',
  'Accept-Language': 'zh-CN,zh;q=0.9,en;q=0.8',
};

export async function fetchText(url: string): Promise<{ readonly html: string; readonly finalUrl: string }> {
  try {
    // The page counts as named by itself, so one on the local network can be clipped as well.
    return await download(url, { headers: HEADERS, pageUrl: url }, async (response) => ({
      html: await readPage(response),
      // A redirect keeps the part behind the "#", as in a browser.
      finalUrl: new URL(new URL(url).hash, response.url || url).href,
    }));
  } catch (error) {
    // Refusals from `readPage` keep their own code and message.
    if (error instanceof ClipError) throw error;
    if (error instanceof DownloadTimeout) throw new ClipError('FETCH_FAILED', '网页加载超时');
    throw new ClipError('FETCH_FAILED', `网页加载失败：${messageWithCause(error)}`);
  }
}

async function readPage(response: Response): Promise<string> {
  if (!response.ok) throw new ClipError('FETCH_FAILED', `网页请求失败（${response.status}）`);
  const type = readMediaType(response);
  // An answer that names no type is let through and treated as HTML.
  if (type && !/html|xml|text\/plain/i.test(type)) {
    throw new ClipError('UNSUPPORTED', `暂不支持剪藏这种内容（${type}）`);
  }
  const bytes = await readLimitedBody(response, MAX_PAGE_BYTES);
  if (!bytes) throw tooLarge();
  // The whole header is needed here, because `readMediaType` has cut off the charset.
  const text = decodePage(bytes, response.headers.get('content-type') ?? '');
  return /^text\/plain$/i.test(type) ? `<pre>${escapeTextBetweenTags(text)}</pre>` : text;
}
