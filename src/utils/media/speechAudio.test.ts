/*
 * Runs recordings through a fake decoder and the real WAV encoder, then reads the bytes back. Each
 * test puts the fake in place of the global AudioContext, and the stubs are taken away after it.
 * The fake ignores what a recording holds, so its fixed samples decide the file; only an empty
 * recording fails.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { decodeAudioBlob, decodeAudioUrl } from './speechAudio';

/** Stands in for the browser's decoder: any recording has these two channels. */
class TwoChannelDecoder {
  /**
   * Static, because the code under test creates its decoder itself and a test can't reach that
   * instance.
   */
  static readonly closed = vi.fn(async () => {});
  readonly close = TwoChannelDecoder.closed;
  constructor(private readonly options: AudioContextOptions) {}
  async decodeAudioData(bytes: ArrayBuffer) {
    if (bytes.byteLength === 0) throw new Error('Unable to decode audio data');
    const channels = [Float32Array.of(0, 0.5, -1, 2, -2), Float32Array.of(1, 1, 1, 1, 1)];
    return { sampleRate: this.options.sampleRate, getChannelData: (channel: number) => channels[channel] };
  }
}

afterEach(() => vi.unstubAllGlobals());

it('makes a WAV file of the first channel', async () => {
  vi.stubGlobal('AudioContext', TwoChannelDecoder);
  const file = await decodeAudioBlob(new Blob(['recording']));
  const view = new DataView(file.buffer);
  const text = (start: number) => String.fromCharCode(...file.subarray(start, start + 4));

  expect([text(0), text(8), text(12), text(36)]).toEqual(['RIFF', 'WAVE', 'fmt ', 'data']);
  expect(view.getUint32(4, true)).toBe(file.length - 8);
  expect({
    format: view.getUint16(20, true),
    channels: view.getUint16(22, true),
    rate: view.getUint32(24, true),
    bytesPerSecond: view.getUint32(28, true),
    bits: view.getUint16(34, true),
    dataBytes: view.getUint32(40, true),
  }).toEqual({ format: 1, channels: 1, rate: 16_000, bytesPerSecond: 32_000, bits: 16, dataBytes: 10 });
  // 0.5 × 32768 gives 16384, while 2 and -2 are cut to the ends of the 16-bit range. The ones of
  // the second channel don't appear.
  expect([...new Int16Array(file.buffer, 44)]).toEqual([0, 16384, -32768, 32767, -32768]);
});

it('fetches a stored recording where the browser finds it', async () => {
  vi.stubGlobal('AudioContext', TwoChannelDecoder);
  const fetch = vi.fn(async () => new Response('recording'));
  vi.stubGlobal('fetch', fetch);
  // 44 header bytes and five samples of two bytes each make 54.
  expect(await decodeAudioUrl('app://audio/rec.webm')).toHaveLength(54);
  expect(fetch).toHaveBeenCalledWith('/app/audio/rec.webm');
});

it('passes the failure on and closes the decoder', async () => {
  vi.stubGlobal('AudioContext', TwoChannelDecoder);
  // Earlier tests close their decoders through the same mock, and those calls would count here
  // too.
  TwoChannelDecoder.closed.mockClear();
  await expect(decodeAudioBlob(new Blob([]))).rejects.toThrow('Unable to decode');
  expect(TwoChannelDecoder.closed).toHaveBeenCalledOnce();
});
