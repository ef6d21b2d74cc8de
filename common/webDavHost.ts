import { PROJECT } from './projectAddresses';

/** In lower case; empty for what is no address. */
export function readHost(baseUrl: string): string {
  return URL.canParse(baseUrl) ? new URL(baseUrl).hostname : '';
}

/** The one provider of which it is known that it counts requests. */
export function isNutstoreHost(host: string): boolean {
  return `.${host}`.endsWith(`.${PROJECT.nutstoreDomain}`);
}
