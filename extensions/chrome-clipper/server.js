const PORTS = [47831, 47832, 47833, 47834, 47835];
const PING_TIMEOUT_MS = 8000;

/** Something that the user is told in these words. */
export class Refusal extends Error {
  /**
   * @param {string} message
   * @param {string} [code]
   */
  constructor(message, code) {
    super(message);
    this.code = code;
  }
}

const notRunning = () => new Refusal('Zezar 没有运行。请先打开 Zezar，再试一次。', 'NOT_RUNNING');

/**
 * Asks the Zezar that this browser is paired with. Its port can change from one start to the next.
 *
 * @param {string} path
 * @param {object} [body]
 */
export async function askZezar(path, body) {
  const ports = await findPorts();
  const { token } = await chrome.storage.local.get('token');
  if (!token) throw new Refusal('还没有和 Zezar 配对。', 'UNAUTHORIZED');
  const answers = await Promise.all(ports.map((port) => knowsToken(port, token)));
  const paired = ports.find((_port, index) => answers[index]);
  if (paired) return send(paired, path, { token, body });
  if (answers.includes(undefined)) throw notRunning();
  throw new Refusal('配对已失效，请重新配对。', 'UNAUTHORIZED');
}

/**
 * Whoever else listens on one of the ports could pair with the code, so only the port gets it that the code belongs to.
 *
 * @param {string} code
 */
export async function pair(code) {
  const ports = await findPorts();
  const port = ports.find((port) => port % PORTS.length === Number(code) % PORTS.length);
  if (!port) throw new Refusal('配对码不正确', 'BAD_CODE');
  const { token } = await send(port, '/v1/pair', { body: { code, name: nameThisBrowser() } });
  await chrome.storage.local.set({ token });
}

/**
 * @param {unknown} error
 * @returns {Outcome}
 */
export function explain(error) {
  if (error instanceof Refusal) return { tone: 'error', text: error.message, code: error.code };
  return { tone: 'error', text: `剪藏失败：${error instanceof Error ? error.message : error}` };
}

async function findPorts() {
  const answers = await Promise.all(PORTS.map((port) => ping(port)));
  const ports = PORTS.filter((_port, index) => answers[index]?.app === 'Zezar');
  if (ports.length === 0) throw notRunning();
  return ports;
}

/**
 * Any user of the computer can listen on a port and call it Zezar, so the token goes only to who proves to know it, for
 * this very port. Nothing when there is no answer.
 *
 * @param {number} port
 * @param {string} token
 */
async function knowsToken(port, token) {
  const question = toHex(crypto.getRandomValues(new Uint8Array(16)).buffer);
  const answer = await ping(port, `?question=${question}`);
  if (!answer) return undefined;
  const stored = toHex(await crypto.subtle.digest('SHA-256', toBytes(token)));
  const algorithm = { name: 'HMAC', hash: 'SHA-256' };
  const key = await crypto.subtle.importKey('raw', toBytes(stored), algorithm, false, ['sign']);
  const proof = toHex(await crypto.subtle.sign('HMAC', key, toBytes(`${port} ${question}`)));
  return answer.proofs?.includes(proof) ?? false;
}

/** @param {string} text */
function toBytes(text) {
  return new TextEncoder().encode(text);
}

/** @param {ArrayBuffer} bytes */
function toHex(bytes) {
  return Array.from(new Uint8Array(bytes), (byte) => byte.toString(16).padStart(2, '0')).join('');
}

/**
 * @param {number} port
 * @param {string} [query]
 * @returns {Promise<{ app?: string, proofs?: readonly string[] } | undefined>}
 */
function ping(port, query = '') {
  const signal = AbortSignal.timeout(PING_TIMEOUT_MS);
  return send(port, `/v1/ping${query}`, { signal }).catch(() => undefined);
}

/**
 * @param {number} port
 * @param {string} path
 * @param {{ token?: string, body?: object, signal?: AbortSignal }} request
 */
async function send(port, path, { token, body, signal }) {
  const response = await fetch(`http://127.0.0.1:${port}${path}`, {
    method: body ? 'POST' : 'GET',
    headers: { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) },
    body: body && JSON.stringify(body),
    signal,
  }).catch(() => Promise.reject(notRunning()));
  const answer = await response.json();
  if (!response.ok) throw new Refusal(answer.error, answer.code);
  return answer;
}

function nameThisBrowser() {
  return navigator.userAgent.includes('Edg/') ? 'Edge 扩展' : '浏览器扩展';
}
