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
  const answers = await Promise.all(ports.map((port) => ping(port, token)));
  const paired = ports.find((_port, index) => answers[index]?.paired);
  if (paired) return send(paired, path, { token, body });
  if (answers.includes(undefined)) throw notRunning();
  throw new Refusal('配对已失效，请重新配对。', 'UNAUTHORIZED');
}

/**
 * Where several run, the code belongs to the one that accepts it.
 *
 * @param {string} code
 */
export async function pair(code) {
  /** @type {Refusal | undefined} */
  let refusal;
  for (const port of await findPorts()) {
    try {
      const { token } = await send(port, '/v1/pair', { body: { code, name: nameThisBrowser() } });
      return await chrome.storage.local.set({ token });
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      if (!refusal || error.code === 'BAD_CODE') refusal = error;
    }
  }
  throw refusal;
}

/**
 * @param {unknown} error
 * @returns {Outcome}
 */
export function explain(error) {
  if (error instanceof Refusal) return { tone: 'error', text: error.message, code: error.code };
  return { tone: 'error', text: `剪藏失败：${error instanceof Error ? error.message : error}` };
}

/** Without the token: another program may be listening there. */
async function findPorts() {
  const answers = await Promise.all(PORTS.map((port) => ping(port)));
  const ports = PORTS.filter((_port, index) => answers[index]?.app === 'Zezar');
  if (ports.length === 0) throw notRunning();
  return ports;
}

/**
 * @param {number} port
 * @param {string} [token]
 * @returns {Promise<{ app?: string, paired?: boolean } | undefined>}
 */
function ping(port, token) {
  return send(port, '/v1/ping', { token, signal: AbortSignal.timeout(PING_TIMEOUT_MS) }).catch(
    () => undefined,
  );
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
