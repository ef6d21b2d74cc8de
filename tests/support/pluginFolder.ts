import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';

export function writeFiles(folder: string, files: Readonly<Record<string, string>>): void {
  for (const [name, text] of Object.entries(files)) {
    mkdirSync(path.dirname(path.join(folder, name)), { recursive: true });
    writeFileSync(path.join(folder, name), text);
  }
}

/** A plugin whose id is the name of its folder. */
export function writePlugin(folder: string, script = '', manifest: object = {}): string {
  const id = path.basename(folder);
  const whole = { id, name: id, version: '1.0.0', entry: 'index.js', ...manifest };
  writeFiles(folder, { 'manifest.json': JSON.stringify(whole), 'index.js': script });
  return folder;
}
