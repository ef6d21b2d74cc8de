/** Other kinds of addresses open files and programs of this computer. */
const ALLOWED = /^(?:https?:|mailto:|data:image\/)/;

/** The address that a web page names, when a browser would let the page lead there too. */
export function resolveWebTarget(given: string, pageUrl: string): string | undefined {
  const address = URL.canParse(given, pageUrl) ? new URL(given, pageUrl).href : '';
  return ALLOWED.test(address) ? address : undefined;
}
