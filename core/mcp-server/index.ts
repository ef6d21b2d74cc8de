// The stand-alone MCP server: the user's notes, todos and memories, whether the program runs or not.

import { existsSync } from 'node:fs';
import path from 'node:path';
import { fileURLToPath } from 'node:url';
import { loadEnvironmentFile } from '../utils/files/environmentFile';
import { claimStandardOutput } from './claimStandardOutput';

const protocolOutput = claimStandardOutput();

const above = fileURLToPath(new URL('..', import.meta.url));
loadEnvironmentFile(existsSync(path.join(above, '.env')) ? above : path.dirname(above));

// An installed package lies in the data folder of its program, wherever the user has moved that.
if (existsSync(path.join(above, 'database', 'zezar.db'))) process.env.ZEZAR_USER_DATA = path.resolve(above);

// Only now: nothing may print, or read the environment, any sooner.
const { startMCPServer } = await import('./startMCPServer');
await startMCPServer(protocolOutput);
