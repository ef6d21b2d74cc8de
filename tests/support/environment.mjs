import { mkdirSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';

/**
 * Gives every test run the same surroundings, whoever starts it: settings of the program, of the language and of the
 * developer's own desktop stay outside. Only the choice of the browser comes in, it may be the only one here.
 */
export function settleEnvironment() {
  const foreign = /^(ZEZAR_(?!BROWSER$)|LC_|LANGUAGE$|XDG_|WAYLAND_|XAUTHORITY$)/;
  for (const name of Object.keys(process.env)) {
    if (foreign.test(name)) delete process.env[name];
  }
  // The developer's own notes lie under the real one.
  const home = path.join(tmpdir(), 'zezar-test-home');
  mkdirSync(home, { recursive: true });
  process.env.HOME = home;
  if (process.platform === 'win32') {
    const appData = path.join(home, 'AppData');
    process.env.USERPROFILE = home;
    process.env.APPDATA = path.join(appData, 'Roaming');
    process.env.LOCALAPPDATA = path.join(appData, 'Local');
  }
  process.env.LANG = 'C.UTF-8';
  process.env.TZ = 'Asia/Shanghai'; // not UTC, so that a local time taken for a stored one shows
  process.env.ZEZAR_MODEL_HOSTS = 'http://127.0.0.1:2'; // a closed port: no model is ever downloaded
}
