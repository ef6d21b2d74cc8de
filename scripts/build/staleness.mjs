import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import path from 'node:path';

/** @typedef {import('./parts.mjs').Part} Part */

/** @param {string} folder */
const stampFile = (folder) => path.join(folder, '.built-from');

/** @param {Part} part */
export function isStale(part) {
  const file = stampFile(part.output);
  return !existsSync(file) || readFileSync(file, 'utf8') !== takeStamp(part);
}

/**
 * Take it before the build begins: a source that changes meanwhile makes the result stale.
 *
 * @param {Part} part
 */
export function takeStamp(part) {
  const hash = createHash('sha256');
  for (const file of part.sources.flatMap(listFiles).sort()) {
    const { mtimeMs, size } = statSync(file);
    hash.update(`${file}\0${mtimeMs}\0${size}\0`);
  }
  return hash.digest('hex');
}

/**
 * @param {string} folder the finished output
 * @param {string} stamp
 */
export function leaveStamp(folder, stamp) {
  writeFileSync(stampFile(folder), stamp);
}

/**
 * @param {string} place
 * @returns {string[]}
 */
function listFiles(place) {
  if (!statSync(place).isDirectory()) return [place];
  return readdirSync(place, { withFileTypes: true }).flatMap((entry) => {
    const inside = path.join(place, entry.name);
    if (entry.isDirectory()) return listFiles(inside);
    return /\.test\.tsx?$/.test(entry.name) ? [] : [inside];
  });
}
