import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import net from 'node:net';
import os from 'node:os';
import path from 'node:path';
import { text } from 'node:stream/consumers';

/** A start of the program: its command line and its working folder. */
export interface Start {
  readonly args: readonly string[];
  readonly folder: string;
  /** Whether it could show windows. */
  readonly hasDisplay: boolean;
}

/** macOS has room for 103 bytes in the address of a socket, Linux for 107. Longer ones are cut off silently. */
const LONGEST_ADDRESS = 103;
const HEARD = 'heard';

/** Hears of further starts, and answers the function that ends this. `folder` must be this user's alone. */
export async function listenForStarts(folder: string, hear: (start: Start) => boolean): Promise<() => void> {
  const server = net.createServer({ allowHalfOpen: true }, async (socket) => {
    socket.on('error', () => {}); // the other one has given up before it was answered
    try {
      const start = readStart(await readLine(socket));
      if (start && hear(start)) socket.end(HEARD).resume();
      else socket.destroy();
    } catch (error) {
      console.error('A further start could not be heard:', error);
      socket.destroy();
    }
  });
  server.unref();

  const place = await openSocket(server, folder);
  writeFileSync(path.join(folder, 'address'), place.address);
  return () => {
    server.close();
    place.remove();
  };
}

/** Whether the instance that listens has heard. False when none can be reached, or it wants to be left alone. */
export async function announceStart(folder: string, start: Start, timeLimitMs: number): Promise<boolean> {
  const limit = AbortSignal.timeout(Math.max(timeLimitMs, 0));
  try {
    const socket = net.connect(readFileSync(path.join(folder, 'address'), 'utf8'));
    limit.addEventListener('abort', () => socket.destroy());
    socket.write(`${JSON.stringify(start)}\n`);
    // An instance from before an update reads to the end. The pipes of Windows cannot close one direction alone.
    if (process.platform !== 'win32') socket.end();
    return (await text(socket)) === HEARD;
  } catch {
    return false;
  }
}

interface Place {
  readonly address: string;
  remove(): void;
}

/** Beside the data if possible. Deep paths are too long for that, and USB sticks cannot hold sockets. */
async function openSocket(server: net.Server, folder: string): Promise<Place> {
  if (process.platform === 'win32') {
    // Every user of the computer may use any name for a pipe, so this one cannot be guessed.
    return listen(server, { address: `\\\\.\\pipe\\zezar-${randomUUID()}`, remove: () => {} });
  }

  const address = path.join(folder, 'socket');
  const remove = () => rmSync(address, { force: true });
  remove(); // it may be left over from an instance that was killed
  if (Buffer.byteLength(address) <= LONGEST_ADDRESS) {
    try {
      return await listen(server, { address, remove });
    } catch {
      // Then elsewhere.
    }
  }
  return listen(server, makeShortPlace());
}

function makeShortPlace(): Place {
  const isShort = Buffer.byteLength(os.tmpdir()) <= LONGEST_ADDRESS / 2;
  const folder = mkdtempSync(path.join(isShort ? os.tmpdir() : '/tmp', 'zezar-'));
  return {
    address: path.join(folder, 'socket'),
    remove: () => rmSync(folder, { recursive: true, force: true }),
  };
}

async function listen(server: net.Server, place: Place): Promise<Place> {
  server.listen(place.address);
  await once(server, 'listening');
  return place;
}

/** Up to the first line break, as not every start can end what it says without hanging up. */
async function readLine(socket: net.Socket): Promise<string> {
  let line = '';
  for await (const part of socket.setEncoding('utf8').iterator({ destroyOnReturn: false })) {
    line += part;
    if (line.endsWith('\n')) break;
  }
  return line;
}

function readStart(message: string): Start | undefined {
  const start: unknown = JSON.parse(message);
  if (typeof start !== 'object' || start === null || !('args' in start) || !('folder' in start))
    return undefined;
  const { args, folder } = start;
  const hasDisplay = 'hasDisplay' in start && start.hasDisplay === true;
  const isList = Array.isArray(args) && args.every((arg) => typeof arg === 'string');
  return isList && typeof folder === 'string' ? { args, folder, hasDisplay } : undefined;
}
