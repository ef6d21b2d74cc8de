import type { HeaderHook, Shell } from '../../shell';

const DEV_SERVER = 'http://localhost:5174';
/** Widget documents carry a stricter policy of their own, and pages must be able to frame them. */
const WITH_OWN_POLICY = ['app://widget/', 'app://widget-runtime/'];

let cspConfigured = false;

/** Sets the policy under which every page runs. Only the first call does anything. */
export function setupContentSecurityPolicy(shell: Shell, isDev: boolean): void {
  if (cspConfigured) return;
  cspConfigured = true;
  shell.addresses.setHeaderHook(makeHeaderHook(isDev));
}

function makeHeaderHook(isDev: boolean): HeaderHook {
  const policy = buildPolicy(isDev);
  // The development page server puts start-up scripts into its pages, which the policy would block.
  const unchanged = isDev ? [...WITH_OWN_POLICY, DEV_SERVER] : WITH_OWN_POLICY;
  return (url, headers) => {
    if (unchanged.some((start) => url.startsWith(start))) return headers;
    // Many hosts show a notice in place of a picture that another site asks for.
    return { ...headers, 'Content-Security-Policy': policy, 'Referrer-Policy': 'same-origin' };
  };
}

function buildPolicy(isDev: boolean): string {
  const inDevelopment = (sources: string) => (isDev ? ` ${sources}` : '');
  return [
    "default-src 'self' app:",
    `script-src 'self'${inDevelopment("'unsafe-eval'")} app:${inDevelopment(DEV_SERVER)}`,
    "style-src 'self' 'unsafe-inline'",
    "img-src 'self' app: data: blob: https: http:",
    "font-src 'self' data:",
    "media-src 'self' app: data: blob: https: http:",
    `connect-src 'self' app: https:${inDevelopment('http://localhost:* ws://localhost:*')}`,
    "object-src 'none'",
    "base-uri 'self'",
    "frame-ancestors 'none'",
  ].join('; ');
}
