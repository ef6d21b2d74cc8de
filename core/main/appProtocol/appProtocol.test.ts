import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { fetchFile } from '../../shell/server/http/fetchFile';
import { type AddressSources, createAppProtocolHandler } from '.';

const folder = mkdtempSync(path.join(tmpdir(), 'zezar-protocol-'));
/**
 * 64 hexadecimal characters, the length of a SHA-256 digest in hex.
 */
const SHA = 'a1'.repeat(32);
const plugins: Record<string, boolean> = { on: true, off: false };
const sources: AddressSources = {
  getUserDataFolder: () => folder,
  fetchFile,
  getPlugins: () => ({
    // An unknown plugin gives null and a disabled one `enabled: false`; the handler answers both
    // with the same 404.
    getPluginStateSnapshot: (id) => (id in plugins ? { enabled: plugins[id] ?? false } : null),
    getPluginPath: (id) => path.join(folder, 'plugins', id),
  }),
  getWidgets: () => ({ getCodeForRuntime: (id) => (id === '一' ? '<p>code</p>' : null) }),
  readConversationPicture: (name) => (name === SHA ? Buffer.from('photo') : undefined),
  widgetRuntime: {
    WIDGET_CSP: "default-src 'none'",
    readRuntimeAsset: (name) => (name === 'sdk.js' ? { body: 'sdk', type: 'text/javascript' } : null),
    buildWidgetDocument: (code, params) => `${code}${params.get('size')}`,
  },
  isDev: true,
};
/**
 * Builds a new handler for each question, so `other` can replace single sources without touching
 * the rest.
 */
const ask = (url: string, headers = {}, other: Partial<AddressSources> = {}) =>
  createAppProtocolHandler({ ...sources, ...other })({ url: `app://${url}`, headers });

beforeAll(() => {
  const files = {
    'images/x.png': 'picture',
    'images/我的 图.png': 'named',
    'images/whiteboard/w.svg': 'board',
    'wallpaper/current.jpg': 'paper',
    'attachments/a.png': 'attached',
    'audio/r.mp3': 'recording',
    'plugins/on/main.js': 'plugin',
    'plugins/off/main.js': 'plugin',
    'secret.key': 'secret',
  };
  for (const [name, text] of Object.entries(files)) {
    const file = path.join(folder, name);
    mkdirSync(path.dirname(file), { recursive: true });
    writeFileSync(file, text);
  }
  // The link lies inside the plugin's folder but its target does not, so a check of the path alone
  // would let it pass.
  symlinkSync(path.join(folder, 'secret.key'), path.join(folder, 'plugins/on/link.js'));
});
afterAll(() => rmSync(folder, { recursive: true }));

// Three rows differ just in how they climb. `images/../../secret.key` normalizes to
// `../secret.key` and is refused with 403. `images/../secret.key` becomes `secret.key`, which is
// then sought among the images and not found. `%2e%2e` passes normalization as an ordinary name
// and is caught once it is decoded. The bare `images` names the folder itself: it exists, but
// reading it as a file throws, hence 500.
it.each([
  ['images/x.png?t=1', 200, 'picture'],
  ['x.png', 200, 'picture'],
  ['images/%E6%88%91%E7%9A%84%20%E5%9B%BE.png', 200, 'named'],
  ['images/whiteboard/w.svg', 200, 'board'],
  ['attachments/a.png', 200, 'attached'],
  [`conversation-pictures/${SHA}.jpeg`, 200, 'photo'],
  [`conversation-pictures/${SHA}.svg`, 404, 'File not found'],
  [`conversation-pictures/${SHA.replace('a', 'b')}.png`, 404, 'File not found'],
  ['images/missing.png', 404, 'File not found'],
  ['images/../../secret.key', 403, 'Forbidden'],
  ['images/../secret.key', 404, 'File not found'],
  ['images/%2e%2e/secret.key', 403, 'Forbidden'],
  ['images', 500, 'Internal Server Error'],
  ['plugin/on/main.js', 200, 'plugin'],
  ['plugin/on/', 400, 'Bad Request'],
  ['plugin/off/main.js', 404, 'Plugin disabled'],
  ['plugin/none/main.js', 404, 'Plugin disabled'],
  ['plugin/on/missing.js', 404, 'File not found'],
  ['plugin/on/link.js', 404, 'File not found'],
  ['widget-runtime/sdk.js', 200, 'sdk'],
  ['widget-runtime/none.js', 404, 'Not found'],
  ['widget/%E4%B8%80/index.html?size=medium', 200, '<p>code</p>medium'],
  ['widget/none/index.html', 404, 'Widget not found'],
  ['widget/%/index.html', 500, 'Internal Server Error'],
])('%s: %i', async (url, status, body) => {
  // The body may be a string or a Buffer; `String` makes both comparable.
  const answer = await ask(url);
  expect([answer.status, String(answer.body)]).toEqual([status, body]);
});

it('lets players seek, and keeps pictures but not the wallpaper', async () => {
  // The file holds the nine bytes of "recording", so bytes 2 to 4, both ends included, are three
  // of nine.
  expect(await ask('audio/r.mp3', { range: 'bytes=2-4' })).toMatchObject({
    status: 206,
    headers: { 'content-type': 'audio/mpeg', 'content-range': 'bytes 2-4/9' },
  });
  expect((await ask('wallpaper/current.jpg?t=2')).headers?.['Cache-Control']).toBe('no-cache');
  expect((await ask('images/x.png')).headers?.['Cache-Control']).toContain('max-age');
});

// Plugins answer 503 while their manager is missing, whereas a widget is simply not found.
it('answers before the services exist', async () => {
  const early = { getPlugins: () => undefined, getWidgets: () => undefined };
  expect((await ask('plugin/on/main.js', {}, early)).status).toBe(503);
  expect((await ask('widget/a/index.html', {}, early)).status).toBe(404);
});

// The header must echo a listed origin, and only while `isDev` is true; an unlisted origin gets
// none even in development.
it('admits the development page server, and nobody in production', async () => {
  const allowed = async (origin: string, isDev: boolean) =>
    (await ask('images/x.png', { origin }, { isDev })).headers?.['Access-Control-Allow-Origin'];
  expect(await allowed('http://localhost:5174', true)).toBe('http://localhost:5174');
  expect(await allowed('http://localhost:5174', false)).toBeUndefined();
  expect(await allowed('https://example.org', true)).toBeUndefined();
});
