/*
 * Builds a throwaway node_modules whose sharp throws on loading and whose runtime requires it at
 * once, then checks that loadRuntime still succeeds.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { loadRuntime } from './loadRuntime';

it('loads beside an image library that was built for another processor', () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-runtime-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const libraries = {
    sharp: "throw new Error('wrong ELF class')",
    '@huggingface/transformers': "require('sharp'); module.exports = { env: {}, LogLevel: {} }",
  };
  for (const [name, code] of Object.entries(libraries)) {
    mkdirSync(path.join(folder, 'node_modules', name), { recursive: true });
    writeFileSync(path.join(folder, 'node_modules', name, 'index.js'), code);
  }

  // Only the folder of this path matters for finding libraries; worker.js need not exist.
  const require = createRequire(path.join(folder, 'worker.js'));
  loadRuntime(require);
  // This require is answered from the cache, where loadRuntime has put a function that throws when
  // called.
  expect(require('sharp')).toThrow('not available');
});
