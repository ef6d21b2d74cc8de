/*
 * Plays a speech service over HTTP and WebSocket on one local port. Every HTTP request and every
 * socket connection leaves an entry in `received`, where a test can look up what the client sent.
 * Plain requests get `accountAnswer`; on a socket, `recognise` decides what goes back, usually
 * built with the frame functions below. `origin` is filled by `start`, so that has to come first.
 */
import { createServer, type IncomingHttpHeaders } from 'node:http';
import { text } from 'node:stream/consumers';
import { gunzipSync, gzipSync } from 'node:zlib';
import { type WebSocket, WebSocketServer } from 'ws';
import { listen } from '../freePort';

interface Received {
  readonly path?: string;
  readonly headers: IncomingHttpHeaders;
  /** The four bytes in front of each frame, in hex, and its unpacked payload. */
  readonly frames: { readonly header: string; readonly payload: Buffer }[];
  readonly body?: unknown;
}

/** Stands in for the cloud's speech service, with none of the client's code. */
export class SpeechCloud {
  readonly received: Received[] = [];
  /** Called once the last audio packet is there. */
  recognise: (socket: WebSocket) => void = () => {};
  accountAnswer = { status: 200, body: '' };
  origin = '';

  private readonly server = createServer(async (request, response) => {
    const { url, headers } = request;
    this.received.push({ path: url, headers, frames: [], body: JSON.parse(await text(request)) });
    response.writeHead(this.accountAnswer.status).end(this.accountAnswer.body);
  });

  private readonly sockets = new WebSocketServer({ server: this.server }).on(
    'connection',
    (socket, request) => {
      // The entry shares this array, so frames that arrive later show up in it.
      const frames: Received['frames'] = [];
      this.received.push({ path: request.url, headers: request.headers, frames });
      socket.on('message', (frame: Buffer) => {
        // Bytes 4 to 7 hold the payload's length: a frame of 108 bytes must say 100, or the socket
        // is closed and the frame is not kept.
        if (frame.readUInt32BE(4) !== frame.length - 8) return socket.close();
        frames.push({ header: frame.toString('hex', 0, 4), payload: gunzipSync(frame.subarray(8)) });
        // This bit of the second byte marks the last packet. The frame is already stored when
        // `recognise` runs.
        if (frame.readUInt8(1) & 0x2) this.recognise(socket);
      });
    },
  );

  async start(): Promise<void> {
    this.origin = await listen(this.server);
  }

  stop(): void {
    // Sockets that were upgraded to WebSocket are not covered by `closeAllConnections`, so they
    // are ended here.
    for (const socket of this.sockets.clients) socket.terminate();
    this.server.close().closeAllConnections();
  }
}

export function responseFrame(sequence: number, heard?: string, code = 1000): Buffer {
  const payload = gzipSync(JSON.stringify({ code, sequence, result: heard ? [{ text: heard }] : [] }));
  return Buffer.concat([Buffer.from('11901100', 'hex'), uint32(payload.length), payload]);
}

/** Says that it is compressed, and is not. */
export function errorFrame(code: number, message: string): Buffer {
  const payload = Buffer.from(message);
  return Buffer.concat([Buffer.from('11f01100', 'hex'), uint32(code), uint32(payload.length), payload]);
}

/**
 * Four bytes, big-endian: 1000 becomes `000003e8`.
 */
function uint32(value: number): Buffer {
  return Buffer.from(value.toString(16).padStart(8, '0'), 'hex');
}
