const REDIRECTS: readonly number[] = [301, 302, 303, 307, 308];

/** Where an answer sends the request on to, for callers that look before they follow. */
export function readRedirect({ status, headers }: Response, from: string | URL): URL | undefined {
  const location = REDIRECTS.includes(status) && headers.get('location');
  // Headers are read as single bytes, and some servers write an address unescaped.
  return location ? new URL(Buffer.from(location, 'latin1').toString(), from) : undefined;
}
