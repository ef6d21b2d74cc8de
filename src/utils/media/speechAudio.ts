import { toPageAddress } from '../../../common/addresses';
import { encodeWav } from './encodeWav';

/** What speech recognition takes; the offline model refuses any other rate. */
const SAMPLE_RATE = 16_000;

/** A recording in any form that the browser plays, as the WAV file that speech recognition takes. */
export async function decodeAudioBlob(blob: Blob): Promise<Uint8Array> {
  return toSpeechWav(await blob.arrayBuffer());
}

/** The same for a stored recording, such as `app://audio/rec.webm`. */
export async function decodeAudioUrl(url: string): Promise<Uint8Array> {
  const response = await fetch(toPageAddress(url));
  return toSpeechWav(await response.arrayBuffer());
}

async function toSpeechWav(recording: ArrayBuffer): Promise<Uint8Array> {
  const decoder = new AudioContext({ sampleRate: SAMPLE_RATE });
  try {
    const audio = await decoder.decodeAudioData(recording);
    // The first channel alone: in a mix, channels that are out of phase would silence each other.
    return encodeWav(audio.getChannelData(0), SAMPLE_RATE);
  } finally {
    void decoder.close();
  }
}
