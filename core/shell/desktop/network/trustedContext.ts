import { readFileSync } from 'node:fs';
import tls, { type SecureContext } from 'node:tls';
import { fieldsOf } from '../../../../common/isRecord';

/** Where systems keep the certificates that they trust, those that the user has added among them. */
const SYSTEM_BUNDLES = [
  '/etc/ssl/certs/ca-certificates.crt', // Debian, Arch
  '/etc/pki/ca-trust/extracted/pem/tls-ca-bundle.pem', // Fedora
  '/etc/ssl/ca-bundle.pem', // openSUSE
  '/etc/ssl/cert.pem', // Alpine
];
const CERTIFICATE = /-----BEGIN CERTIFICATE-----[^-]+-----END CERTIFICATE-----/g;

let context: SecureContext | undefined;

/** Trusts what Node.js and the system trust. Made once: reading hundreds of certificates takes a while. */
export function getTrustedContext(): SecureContext {
  context ??= tls.createSecureContext({ ca: listTrusted(process.env, process.platform) });
  return context;
}

function listTrusted({ SSL_CERT_FILE, NODE_EXTRA_CA_CERTS }: NodeJS.ProcessEnv, system: string): string[] {
  const files = [NODE_EXTRA_CA_CERTS, SSL_CERT_FILE, ...(system === 'linux' ? SYSTEM_BUNDLES : [])];
  const certificates = [...tls.rootCertificates, ...files.flatMap(readBundle), ...askNode()];
  // The lists have most in common, and differ in the length of their lines.
  return [...new Map(certificates.map((text) => [text.replace(/\s/g, ''), text])).values()];
}

function readBundle(file: string | undefined): readonly string[] {
  if (!file) return [];
  try {
    return readFileSync(file, 'latin1').match(CERTIFICATE) ?? [];
  } catch {
    return []; // Most systems have only one of them.
  }
}

/** Newer versions read the lists of Windows and macOS; before, Node.js has no way to them. */
function askNode(): string[] {
  const { getCACertificates: read } = fieldsOf(tls);
  const found: unknown = typeof read === 'function' ? read('system') : [];
  return Array.isArray(found) ? found.filter((text) => typeof text === 'string') : [];
}
