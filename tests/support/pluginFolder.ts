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

/** The script of a plugin whose command "run" answers with what `writeExpression` has written. */
export const EVALUATOR = "runtime.registerCommand({ id: 'run' }, (file) => require(file));";

/** Plugins can't make code from text, so it reaches them as a file. Answers the command's payload. */
export function writeExpression(folder: string, expression: string): string {
  const file = `./${crypto.randomUUID()}.js`;
  writeFiles(folder, { [file]: `module.exports = ${expression};` });
  return file;
}
