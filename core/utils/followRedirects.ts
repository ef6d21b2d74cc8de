const REDIRECTS: readonly number[] = [301, 302, 303, 307, 308];

export class TooManyRedirectsError extends Error {
  constructor() {
    super('服务器的重定向次数过多');
  }
}

/**
 * For requests that may not go just anywhere, as `fetch` would take them. `ask` is given each address in turn, with the
 * answer that has led there, and throws where it won't go. It sends with `redirect: 'manual'`.
 */
export async function followRedirects(
  first: string | URL,
  ask: (url: URL, ledBy?: Response) => Promise<Response>,
  maxRedirects = 5,
): Promise<Response> {
  let url = new URL(first);
  let response = await ask(url);
  for (let redirects = 0; ; redirects++) {
    const next = readRedirect(response, url);
    if (!next) return response;
    await response.body?.cancel();
    if (redirects === maxRedirects) throw new TooManyRedirectsError();
    url = next;
    response = await ask(url, response);
  }
}

function readRedirect({ status, headers }: Response, from: URL): URL | undefined {
  const location = REDIRECTS.includes(status) && headers.get('location');
  // Headers are read as single bytes, and some servers write an address unescaped.
  return location ? new URL(Buffer.from(location, 'latin1').toString(), from) : undefined;
}
