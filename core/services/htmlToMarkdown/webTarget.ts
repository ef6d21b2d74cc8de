import { isIP } from 'node:net';
import { isPrivateAddress } from '../widgets/net/addresses';

/** Other kinds of addresses open files and programs of this computer. */
const ALLOWED = /^(?:https?:|mailto:|data:image\/)/;

/** The address that a web page names, when a browser would let the page lead there too. */
export function resolveWebTarget(given: string, pageUrl: string): string | undefined {
  const address = URL.canParse(given, pageUrl) ? new URL(given, pageUrl).href : '';
  return ALLOWED.test(address) ? address : undefined;
}

/** The same for a picture, which a note asks for without a click. */
export function resolvePicture(given: string, pageUrl: string): string | undefined {
  const address = resolveWebTarget(given, pageUrl);
  return address && mayLoad(address, pageUrl) ? address : undefined;
}

/** A page from elsewhere may not make Zezar ask this computer or its network. */
export function mayLoad(address: string, pageUrl: string): boolean {
  return !isLocal(address) || isLocal(pageUrl);
}

/** A look-up of names would refuse honest pages behind a proxy or in a company's network. */
function isLocal(address: string): boolean {
  const host = new URL(address).hostname.replace(/^\[|\]$|\.$/g, '');
  return /^(?:.+\.)?localhost$/.test(host) || (isIP(host) !== 0 && isPrivateAddress(host));
}
