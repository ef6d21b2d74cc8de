import { createWriteStream } from 'node:fs';
import { mkdir, rename, rm } from 'node:fs/promises';
import path from 'node:path';
import type { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { Entry } from 'yauzl';
import { PACKAGE } from './packageLayout';

/** The launcher marks a package as installed, so it goes first and comes last. */
export async function unpackPackage(archive: string, folder: string, signal: AbortSignal): Promise<void> {
  const { default: yauzl } = await import('yauzl');
  const zip = await yauzl.openPromise(archive, { autoClose: false });
  try {
    // The reader refuses absolute names and those with "..". Nothing is written before it has seen them all.
    const entries: Entry[] = [];
    for await (const entry of zip.eachEntry()) entries.push(entry);

    const launcher = path.join(folder, PACKAGE.launcher);
    const waitingLauncher = `${launcher}.part`;
    const placeOf = ({ fileName }: Entry) => path.join(folder, fileName);
    if (!entries.map(placeOf).includes(launcher)) throw new Error(`安装包不完整: 缺少 ${PACKAGE.launcher}`);

    await rm(launcher, { force: true });
    for (const entry of entries) {
      const place = placeOf(entry);
      if (entry.fileName.endsWith('/')) await mkdir(place, { recursive: true });
      else {
        const content = () => zip.openReadStreamPromise(entry);
        await save(content, place === launcher ? waitingLauncher : place, signal);
      }
    }
    await rename(waitingLauncher, launcher);
  } finally {
    zip.close();
  }
}

/** Always as a plain file, so that no entry can be a link that leads a later one outside. */
async function save(open: () => Promise<Readable>, file: string, signal: AbortSignal): Promise<void> {
  await mkdir(path.dirname(file), { recursive: true });
  // A server that is still running keeps the file it has loaded.
  await rm(file, { force: true });
  // Opened last: until the pipeline listens, a damaged entry would end the whole program.
  await pipeline(await open(), createWriteStream(file, { flush: true }), { signal });
}
