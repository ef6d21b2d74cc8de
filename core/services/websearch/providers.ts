import { PROJECT } from '../../../common/projectAddresses';

export const DEFAULT_PROVIDER = 'vevidudo';

export const PROVIDER_ENDPOINTS: ReadonlyMap<string, string> = new Map([
  [DEFAULT_PROVIDER, PROJECT.webSearch],
]);

/** An address of the user's own goes first, whatever the provider. */
export function findEndpoint(provider: string, ownUrl: string): string {
  return ownUrl.trim() || (PROVIDER_ENDPOINTS.get(provider) ?? PROJECT.webSearch);
}
