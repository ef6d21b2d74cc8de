import http from 'node:http';
import https from 'node:https';
import type { Socket } from 'node:net';
import { connect, createSecureContext } from 'node:tls';
import { explainCertificate, getShell } from '../../shell';
import { errorCode } from '../../utils/codedError';

const HEADERS = { 'User-Agent': 'Zezar/2.0' };

export interface TestConditions {
  /** For a target with a certificate of its own. */
  readonly certificate?: string;
  readonly silenceLimitMs?: number;
}

/** Sends a request through a tunnel that the proxy opens, and answers its status. */
export async function requestThroughProxy(
  proxyAddress: string,
  target: string,
  { certificate, silenceLimitMs = 10_000 }: TestConditions = {},
): Promise<number> {
  const { hostname, port, pathname } = new URL(target);
  const tunnel = await openTunnel(new URL(proxyAddress), `${hostname}:${port || 443}`, silenceLimitMs);
  try {
    return await new Promise((resolve, reject) => {
      const secureContext = certificate
        ? createSecureContext({ ca: certificate })
        : getShell().network.getSecureContext();
      const createConnection = () => connect({ socket: tunnel, servername: hostname, secureContext });
      const request = https.get({ host: hostname, path: pathname, headers: HEADERS, createConnection });
      tunnel.setTimeout(silenceLimitMs, () => request.destroy(new Silence()));
      failWith(reject, request);
      request.on('response', (response) => {
        response.resume(); // the status is enough
        resolve(response.statusCode ?? 0);
      });
    });
  } finally {
    tunnel.destroy();
  }
}

/** A plain connection to `destination`, a host with its port. The time limit is for the proxy's answer. */
export function openTunnel(proxy: URL, destination: string, timeout: number): Promise<Socket> {
  return new Promise((resolve, reject) => {
    const { request: ask } = proxy.protocol === 'https:' ? https : http;
    const secureContext = proxy.protocol === 'https:' ? getShell().network.getSecureContext() : undefined;
    const { hostname: host, port } = proxy;
    const options = { host, port, secureContext, method: 'CONNECT', path: destination };
    const request = ask({ ...options, headers: { Host: destination }, timeout });
    request.on('timeout', () => request.destroy(new Silence()));
    failWith(reject, request);
    request.on('connect', ({ statusCode }, socket) => {
      if (statusCode === 200) resolve(socket);
      else {
        socket.destroy();
        reject(new Error(`代理连接失败: HTTP ${statusCode}`));
      }
    });
    request.end();
  });
}

class Silence extends Error {}

const REASONS: Readonly<Record<string, string>> = {
  ECONNREFUSED: '连接被拒绝，请确认代理软件正在运行',
  ECONNRESET: '连接被重置',
  ENOTFOUND: '找不到这台主机',
};

function failWith(reject: (error: Error) => void, request: http.ClientRequest): void {
  request.on('error', (error) => {
    const isSilence = error instanceof Silence;
    const code = errorCode(error);
    const reason = explainCertificate(code) ?? REASONS[String(code)] ?? error.message;
    reject(new Error(isSilence ? '代理连接超时 (10秒)' : `代理连接失败: ${reason}`));
  });
}
