const HEADER_BYTES = 44;
const SAMPLE_BYTES = 2;

/** A WAV file with one channel of 16-bit samples. What lies outside -1 to 1 is cut off. */
export function encodeWav(samples: Float32Array, sampleRate: number): Uint8Array {
  const dataBytes = samples.length * SAMPLE_BYTES;
  const file = new DataView(new ArrayBuffer(HEADER_BYTES + dataBytes));
  writeText(file, 0, 'RIFF');
  file.setUint32(4, HEADER_BYTES - 8 + dataBytes, true);
  writeText(file, 8, 'WAVEfmt ');
  file.setUint32(16, 16, true); // bytes up to "data"
  file.setUint16(20, 1, true); // PCM
  file.setUint16(22, 1, true); // channels
  file.setUint32(24, sampleRate, true);
  file.setUint32(28, sampleRate * SAMPLE_BYTES, true);
  file.setUint16(32, SAMPLE_BYTES, true);
  file.setUint16(34, SAMPLE_BYTES * 8, true);
  writeText(file, 36, 'data');
  file.setUint32(40, dataBytes, true);
  for (let at = 0; at < samples.length; at++) {
    file.setInt16(HEADER_BYTES + at * SAMPLE_BYTES, toInteger(samples[at] ?? 0), true);
  }
  return new Uint8Array(file.buffer);
}

/** There is one step more below zero than above. */
function toInteger(sample: number): number {
  return Math.max(-32768, Math.min(32767, Math.round(sample * 32768)));
}

function writeText(file: DataView, offset: number, text: string): void {
  for (let at = 0; at < text.length; at++) file.setUint8(offset + at, text.charCodeAt(at));
}
