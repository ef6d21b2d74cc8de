/*
 * Checks `readPcmWav` against small WAV files put together in memory, where each helper can spoil
 * one property.
 */
import { expect, it } from 'vitest';
import { readPcmWav } from './readPcmWav';

/**
 * `size` can claim more bytes than `data` has; odd data gets a padding byte.
 */
function chunk(id: string, data: Buffer, size = data.length): Buffer {
  const header = Buffer.from(`${id}....`);
  header.writeUInt32LE(size, 4);
  return Buffer.concat([header, data, Buffer.alloc(data.length % 2)]);
}

function format({ channels = 1, rate = 16_000 } = {}): Buffer {
  // Eight 16-bit words make 16 bytes. The rate fills the low half of its 32-bit field, and the 0
  // after it the high half.
  return chunk('fmt ', Buffer.from(Uint16Array.of(1, channels, rate, 0, 0, 0, 2, 16).buffer));
}

const wav = (...chunks: Buffer[]) => Buffer.concat([Buffer.from('RIFF....WAVE'), ...chunks]);
/**
 * Little-endian: 0x8000 is -32768, so -1; 0x4000 is 16384, so 0.5; then 0.
 */
const SAMPLES = Buffer.from('008000400000', 'hex');

it('finds the samples behind a chunk of odd size, and drops half a one', () => {
  const file = wav(format(), chunk('LIST', Buffer.from('odd')), chunk('data', SAMPLES.subarray(0, 5)));
  expect([...readPcmWav(file)]).toEqual([-1, 0.5]);
});

it.each([
  [Buffer.from('ID3'), '离线转写需要 WAV 音频'],
  [wav(format(), chunk('data', SAMPLES, 8)), 'WAV 音频不完整'],
  [wav(format({ channels: 2 }), chunk('data', SAMPLES)), '请选择 16kHz 单声道 WAV 音频，或在编辑器中录音'],
  [wav(format()), '请选择 16kHz 单声道 WAV 音频，或在编辑器中录音'],
])('refuses file %#', (file, message) => {
  expect(() => readPcmWav(file)).toThrow(message);
});
