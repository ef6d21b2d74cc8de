import { once } from 'node:events';
import type { Server } from 'node:http';
import { errorCode } from '../../../utils/codedError';

/** The extension looks for the program on the same ones. */
export const PORTS = [47831, 47832, 47833, 47834, 47835];

/** For this computer only. Null when all ports are taken. */
export async function listenOnFirstFree(server: Server, ports: readonly number[]): Promise<number | null> {
  for (const port of ports) {
    try {
      await once(server.listen(port, '127.0.0.1'), 'listening');
      return port;
    } catch (error) {
      if (errorCode(error) !== 'EADDRINUSE') throw error;
    }
  }
  return null;
}
