import { execFileSync } from 'node:child_process';
import { writeFileSync } from 'node:fs';
import path from 'node:path';
import { findFreePort } from '../freePort';
import { startNginx } from './nginx';

const BOOK = '/usr/share/debian-reference';

/** A real book on a real web server. `/gb18030.html` is its fourth chapter in that encoding. */
export async function serveDebianReference() {
  const port = await findFreePort();
  const nginx = await startNginx(
    await findFreePort(),
    `listen 127.0.0.1:${port};
     types { text/html html; text/css css; image/png png; application/pdf pdf; }
     location / { root ${BOOK}; }
     location = /gb18030.html {}`,
  );
  const converted = execFileSync('iconv', ['-f', 'UTF-8', '-t', 'GB18030', `${BOOK}/ch04.zh-cn.html`]);
  const declared = converted.toString('latin1').replaceAll('UTF-8', 'GB18030');
  // It has no other pictures than the icons of its remarks, which no clip keeps.
  const withPicture = declared.replace('alt="[', 'alt="');
  writeFileSync(path.join(nginx.folder, 'gb18030.html'), withPicture, 'latin1');
  return { url: `http://127.0.0.1:${port}`, stop: nginx.stop };
}
