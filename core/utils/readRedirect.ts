const REDIRECTS: readonly number[] = [301, 302, 303, 307, 308];

/** Where an answer sends the request on to, for callers that look before they follow. */
export function readRedirect({ status, headers }: Response, from: string | URL): URL | undefined {
  const location = REDIRECTS.includes(status) && headers.get('location');
  return location ? new URL(location, from) : undefined;
}
