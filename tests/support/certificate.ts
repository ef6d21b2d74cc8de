import { execFileSync } from 'node:child_process';

/** Writes `key.pem` and `cert.pem` into a folder: a certificate that has signed itself. */
export function makeCertificate(folder: string, host: string): void {
  const request = `req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -keyout key.pem -out cert.pem
    -subj /CN=${host} -addext subjectAltName=DNS:${host}`;
  execFileSync('openssl', request.split(/\s+/), { cwd: folder, stdio: 'pipe' });
}
