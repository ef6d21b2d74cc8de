import { readFileSync } from 'node:fs';
import path from 'node:path';
import { build } from 'esbuild';
import { inProject, projectFolder } from '../paths.mjs';
import { core, ignoreLostOutput } from './parts.mjs';

const folder = path.join(core.output, 'mcp-server');

/** Bundled CommonJS libraries still ask for the modules of Node.js by `require`. */
const REQUIRE =
  "import { createRequire as requireFrom } from 'node:module'; const require = requireFrom(import.meta.url);";

/**
 * The files of the stand-alone MCP server. They hold all their libraries but those with native parts, which the
 * installer adds.
 *
 * @returns {Promise<{ path: string, contents: Uint8Array }[]>}
 */
export async function bundleMcpPackage() {
  const { outputFiles } = await build({
    absWorkingDir: projectFolder,
    entryPoints: {
      'mcp-server-launcher': './core/mcp-server-launcher.ts',
      'mcp-server': './core/mcp-server/index.ts',
      'embedding-worker': './core/services/memory/models/embeddingWorker.ts',
    },
    outdir: folder,
    bundle: true,
    write: false,
    platform: 'node',
    target: 'node20',
    format: 'esm',
    external: ['better-sqlite3'],
    banner: { js: `${REQUIRE}\n${ignoreLostOutput}` },
    logLevel: 'warning',
  });
  const { version } = JSON.parse(readFileSync(inProject('package.json'), 'utf8'));
  const manifest = { name: 'zezar-mcp-server', version, private: true, type: 'module' };
  return [
    ...outputFiles,
    { path: path.join(folder, 'package.json'), contents: Buffer.from(JSON.stringify(manifest, null, 2)) },
  ];
}
