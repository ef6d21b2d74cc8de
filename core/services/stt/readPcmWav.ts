/**
 * Takes a WAV file apart into chunks and turns its samples into floats, refusing whatever isn't 16
 * kHz, mono, 16-bit PCM. Nothing is resampled or mixed here.
 */
export const SAMPLE_RATE = 16_000;

const PCM = 1;
const FIRST_CHUNK = 12;
const CHUNK_HEADER = 8;
const FORMAT_BYTES = 16;

/** The samples of a WAV file in the one form that the speech model takes, from -1 to 1. */
export function readPcmWav(bytes: Uint8Array): Float32Array {
  // A view of the same memory; the offset matters when `bytes` is part of a larger buffer.
  const file = Buffer.from(bytes.buffer, bytes.byteOffset, bytes.length);
  if (readName(file, 0) !== 'RIFF' || readName(file, 8) !== 'WAVE') throw new Error('离线转写需要 WAV 音频');

  // Spreading reads every chunk first, so a truncated one fails before the format is judged.
  const chunks = [...readChunks(file)];
  const format = chunks.findLast(({ id, data }) => id === 'fmt ' && data.length >= FORMAT_BYTES)?.data;
  const pcm = chunks.findLast(({ id }) => id === 'data')?.data;
  if (!pcm || !format || !isSpeechFormat(format)) {
    throw new Error('请选择 16kHz 单声道 WAV 音频，或在编辑器中录音');
  }
  // -32768 becomes -1 and 32767 just under 1. Five bytes give two samples; the odd byte is
  // dropped.
  return new Float32Array(Math.floor(pcm.length / 2)).map((_, index) => pcm.readInt16LE(index * 2) / 32_768);
}

function* readChunks(file: Buffer): Generator<{ readonly id: string; readonly data: Buffer }> {
  // Fewer than eight bytes left over can't hold a header and are ignored.
  for (let offset = FIRST_CHUNK; offset + CHUNK_HEADER <= file.length; ) {
    const size = file.readUInt32LE(offset + 4);
    const end = offset + CHUNK_HEADER + size;
    if (end > file.length) throw new Error('WAV 音频不完整');
    yield { id: readName(file, offset), data: file.subarray(offset + CHUNK_HEADER, end) };
    offset = end + (size % 2); // chunks begin at even offsets
  }
}

function readName(file: Buffer, offset: number): string {
  return file.toString('latin1', offset, offset + 4);
}

function isSpeechFormat(format: Buffer): boolean {
  const [encoding, channels, bits] = [0, 2, 14].map((offset) => format.readUInt16LE(offset));
  return encoding === PCM && channels === 1 && bits === 16 && format.readUInt32LE(4) === SAMPLE_RATE;
}
