// What other AI programs start, with Node.js. It stands apart from the server so that it can tell why that won't load.

import { Module } from 'node:module';
import path from 'node:path';
import { fileURLToPath } from 'node:url';
import { errorMessage } from '../common/errorMessage';
import { PACKAGE } from './services/mcp/install/packageLayout';

const root = path.dirname(fileURLToPath(import.meta.url));

if (root.includes('resources')) preferOwnLibraries();
else console.error('[MCP Launcher] 开发环境');

try {
  await import(new URL('./mcp-server.js', import.meta.url).href);
} catch (error) {
  console.error('[MCP Launcher] 启动失败:', errorMessage(error));
  if (error instanceof Error && error.stack) console.error(error.stack);
  process.exit(1);
}

function preferOwnLibraries(): void {
  const libraries = path.join(root, PACKAGE.libraries);
  console.error('[MCP Launcher] 打包环境（独立 MCP Server）');
  console.error('[MCP Launcher] MCP Root:', root);
  console.error('[MCP Launcher] Modules:', libraries);
  const given = (process.env.NODE_PATH ?? '').split(path.delimiter).filter((entry) => entry !== '');
  process.env.NODE_PATH = [libraries, ...given].join(path.delimiter);
  // Node.js has read the variable at its start.
  if ('_initPaths' in Module && typeof Module._initPaths === 'function') Module._initPaths();
  console.error('[MCP Launcher] 模块搜索路径已设置');
}
