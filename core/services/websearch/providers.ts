import { PROJECT } from '../../../common/projectAddresses';

export const DEFAULT_PROVIDER = 'vevidudo';

export const PROVIDER_ENDPOINTS: ReadonlyMap<string, string> = new Map([
  [DEFAULT_PROVIDER, PROJECT.webSearch],
]);

/** Only where the settings show an address does it get the key and the words. */
export function findEndpoint(provider: string, ownUrl: string): string {
  return (provider === 'custom' && ownUrl.trim()) || (PROVIDER_ENDPOINTS.get(provider) ?? PROJECT.webSearch);
}
