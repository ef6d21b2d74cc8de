/*
 * Sends requests through one WidgetNet to a real nginx on this computer and checks redirects,
 * cookies, size limits and error codes. The server and the net are made once, before the tests,
 * and shared by them. The net gets a resolver with a fixed answer and a request function whose
 * dispatcher connects to the local port, whatever the URL says. Tests go through ask, which adds
 * the owner and the hosts to each request.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { Agent, buildConnector, fetch } from 'undici';
import { beforeAll, expect, it } from 'vitest';
import { WidgetNet } from '../../core/services/widgets/net/WidgetNet';
import { findFreePort } from '../support/freePort';
import { NGINX_HOST, startNginx } from '../support/peers/nginx';

/**
 * The echo tells what arrived after the redirects. Each /hop takes one step off the path:
 * /hop/hop/echo leads to /hop/echo, then to /echo.
 */
const LOCATIONS = `
  location = /echo {
    default_type application/json; add_header Set-Cookie a=b;
    return 200 '{"method":"$request_method","length":"$content_length","cookie":"$http_cookie"}';
  }
  location = /302 { add_header Set-Cookie a=b; return 302 /echo; }
  location = /307 { return 307 /echo; }
  location ~ ^/hop(.*)$ { return 301 $1; }
  location = /plain { return 302 http://${NGINX_HOST}/echo; }
  location = /packed { gzip on; gzip_types *; try_files /large =404; }`;

let net: WidgetNet;

beforeAll(async () => {
  const port = await findFreePort();
  const nginx = await startNginx(port, LOCATIONS);
  // 6,000,000 bytes are over the 5,242,880 of the next file, which still has to pass. Zeros pack
  // very small, so /packed is refused only if the unpacked size counts.
  writeFileSync(path.join(nginx.folder, 'large'), Buffer.alloc(6_000_000));
  writeFileSync(path.join(nginx.folder, 'largest'), Buffer.alloc(5 * 1024 * 1024, 'x'));
  // The server stands where no widget may go: on this computer, and on another port than 443.
  const connect = buildConnector({ ca: readFileSync(nginx.certificate) });
  const dispatcher = new Agent({
    // Only the place to connect to is replaced. The rest of the target goes on, so the certificate
    // is still checked against the name in the URL.
    connect: (target, done) => connect({ ...target, hostname: '127.0.0.1', port: String(port) }, done),
  });
  net = new WidgetNet({
    resolve: async () => ['203.0.113.5'],
    request: (url, { method, body, headers, redirect, signal }) =>
      fetch(url, {
        method,
        body: body && String(body),
        headers: [...new Headers(headers)],
        redirect,
        signal,
        dispatcher,
      }),
  });
  // Vitest calls the function returned here after the last test.
  return () => Promise.all([dispatcher.destroy(), nginx.stop()]);
});

const ask = (address: string, params: object = {}) =>
  net.fetch(
    { url: new URL(address, `https://${NGINX_HOST}`).href, ...params },
    { owner: 'w', hosts: ['*.widget.test'] },
  );

// After a 302 the POST becomes a GET without a body; a 307 keeps both, and {"a":1} is 7 bytes
// long. Neither the caller's cookie nor the one that /302 sets may reach the echo.
it.each([
  ['/302', { method: 'GET', length: '', cookie: '' }],
  ['/307', { method: 'POST', length: '7', cookie: '' }],
])('follows a POST to %s, without cookies', async (address, data) => {
  const answer = await ask(address, { method: 'POST', body: { a: 1 }, headers: { Cookie: 'c=d' } });
  expect(answer).toMatchObject({ ok: true, statusText: 'OK', url: `https://${NGINX_HOST}/echo`, data });
  // The echo sets a cookie too, which may not be among the headers handed over.
  expect(Object.keys(answer.headers)).toEqual(['content-type', 'date']);
});

it('goes as far as the limits allow', async () => {
  // Three redirects are followed, and the 404 at their end is an answer, not a rejection. The
  // fourth fails in the table below.
  expect(await ask('/hop/hop/hop/missing')).toMatchObject({ ok: false, status: 404 });
  expect(await ask('/largest')).toHaveProperty('data.length', 5 * 1024 * 1024);
  // An answer to HEAD has no body, so the size of the file does not matter.
  expect(await ask('/large', { method: 'HEAD' })).toMatchObject({ ok: true, data: '' });
});

it.each([
  ['/hop/hop/hop/hop/echo', 'NET_TOO_MANY_REDIRECTS'],
  ['/plain', 'NET_INSECURE'],
  ['/large', 'NET_RESPONSE_TOO_LARGE'],
  ['/packed', 'NET_RESPONSE_TOO_LARGE'],
  ['https://not-in-the-certificate.widget.test/echo', 'NET_FAILED'],
])('%s fails with %s', async (address, code) => {
  await expect(ask(address)).rejects.toMatchObject({ code });
});
