import { PROJECT } from '../../../common/projectAddresses';
import { isNutstoreHost, readHost } from '../../../common/webDavHost';

export { DEFAULT_SYNC_ROOT } from '../../../common/types/sync/syncService';

export const DEFAULT_WEBDAV_URL: string = PROJECT.defaultWebDav;

const PRESET_PROVIDER_NAME = '坚果云';

/** Whether the address leads to the provider that sync suggests. */
export function isPresetProviderUrl(url: string): boolean {
  return isNutstoreHost(readHost(url));
}

/** The kind of service behind an address. */
export function providerLabel(url: string): string {
  return isPresetProviderUrl(url) ? PRESET_PROVIDER_NAME : 'WebDAV';
}

/** The very server behind an address. */
export function serverLabel(url = ''): string {
  if (isPresetProviderUrl(url)) return PRESET_PROVIDER_NAME;
  return (URL.canParse(url) && new URL(url).host) || url;
}
