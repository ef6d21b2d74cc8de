import type { IncomingMessage } from 'node:http';
import { PAGE_ORIGIN } from '../../../../common/addresses';

/** What a request asks for. Whole addresses are for proxies, here only paths lead somewhere. */
export function readTarget({ url = '' }: IncomingMessage): URL {
  return new URL(url.startsWith('/') ? PAGE_ORIGIN + url : PAGE_ORIGIN);
}
