/** The program's own browser finds the pages there in every run, whatever port the core listens on. */
export const PAGE_HOST = 'zezar.localhost';
export const PAGE_ORIGIN = `http://${PAGE_HOST}`;

/** Such an address can hold the key of a window, so it is never handed to another program. */
export function isOwnAddress(address: string): boolean {
  return URL.canParse(address) && new URL(address).hostname === PAGE_HOST;
}

const APP_SCHEME = 'app://';
const APP_PATH = '/app/';

/**
 * Whatever hands the browser an address passes it through here. Stored data keeps `app://` addresses, which the
 * browser cannot load: `app://images/x.png?t=1` becomes `/app/images/x.png?t=1`. All others stay as they are.
 */
export function toPageAddress(address: string): string {
  return address.startsWith(APP_SCHEME) ? APP_PATH + address.slice(APP_SCHEME.length) : address;
}

/** The way back, for a path on the page's origin. Nothing when no `app://` address stands behind it. */
export function toAppAddress(path: string): string | undefined {
  return path.startsWith(APP_PATH) ? APP_SCHEME + path.slice(APP_PATH.length) : undefined;
}
