/*
 * Port 0 makes the system choose an unused loopback port; a server can keep it or, by closing,
 * pass on its number to another process.
 */
import { once } from 'node:events';
import { createServer, type Server } from 'node:net';

export async function findFreePort(): Promise<number> {
  const server = createServer();
  const port = await listenOnFreePort(server);
  server.close();
  return port;
}

export async function listenOnFreePort(server: Server): Promise<number> {
  await once(server.listen(0, '127.0.0.1'), 'listening');
  const address = server.address();
  // A server on a pipe has a string as its address, a closed one null.
  if (address === null || typeof address === 'string') throw new Error('No free port');
  return address.port;
}

/** Answers the address under which the server listens now. */
export async function listen(server: Server): Promise<string> {
  return `http://127.0.0.1:${await listenOnFreePort(server)}`;
}
