import { promisify } from 'node:util';
import { gunzipSync, gzip } from 'node:zlib';
import { isRecord } from '../../../common/isRecord';
import { jsonOrNothing } from '../../utils/jsonOrNothing';

// A frame of the cloud service begins with four bytes, read in halves: version and header size in units of four bytes;
// message type and flags; serialisation and compression; a reserve. An error frame has its code next. Then come the
// size of the payload and the payload. Numbers are big-endian.

export const SUCCESS = 1000;

const REQUEST_HEADER = [0x11, 0x10, 0x11, 0x00];
const LAST_AUDIO_HEADER = [0x11, 0x22, 0x01, 0x00];
const ERROR_TYPE = 0xf;
const GZIP = 1;
const NUMBER_BYTES = 4;

export function encodeRequest(request: object): Promise<Buffer> {
  return encode(REQUEST_HEADER, JSON.stringify(request));
}

/** The whole recording, as the last packet. */
export function encodeAudio(audio: Uint8Array): Promise<Buffer> {
  return encode(LAST_AUDIO_HEADER, audio);
}

async function encode(header: readonly number[], content: string | Uint8Array): Promise<Buffer> {
  const payload = await promisify(gzip)(content);
  const size = Buffer.alloc(NUMBER_BYTES);
  size.writeUInt32BE(payload.length);
  return Buffer.concat([Buffer.from(header), size, payload]);
}

/** The response that a frame carries. Throws when it can't be read. */
export function decodeFrame(frame: Buffer): unknown {
  if (frame.length < 4) throw new Error('帧太短');
  const body = frame.subarray((frame.readUInt8(0) & 0xf) * 4);
  const isCompressed = (frame.readUInt8(2) & 0xf) === GZIP;
  if (frame.readUInt8(1) >> 4 === ERROR_TYPE) return decodeError(body, isCompressed);
  if (body.length <= NUMBER_BYTES) return { code: SUCCESS, sequence: 0 };
  return JSON.parse(readPayload(body, isCompressed));
}

function decodeError(body: Buffer, isCompressed: boolean): object {
  if (body.length < 2 * NUMBER_BYTES) throw new Error('错误帧太短');
  const code = body.readUInt32BE(0);
  const text = readPayload(body.subarray(NUMBER_BYTES), isCompressed);
  console.error(`[STT] 服务端错误 ${code}: ${text}`);
  const response = jsonOrNothing(text);
  return isRecord(response)
    ? { ...response, code: response.code ?? code }
    : { code, message: text, sequence: -1 };
}

function readPayload(sized: Buffer, isCompressed: boolean): string {
  const payload = sized.subarray(NUMBER_BYTES, NUMBER_BYTES + sized.readUInt32BE(0));
  if (payload.length === 0) return '{}';
  try {
    return (isCompressed ? gunzipSync(payload) : payload).toString();
  } catch {
    return payload.toString(); // marked as compressed, and plain all the same
  }
}
