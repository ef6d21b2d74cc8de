import { execFileSync } from 'node:child_process';
import { mkdirSync } from 'node:fs';
import path from 'node:path';

/** A synthetic voice says a sentence: as a WAV file of 22 kHz, and as a phone would have recorded it. */
export function speakInto(folder: string): { readonly wav: string; readonly m4a: string } {
  mkdirSync(folder, { recursive: true });
  const wav = path.join(folder, 'spoken.wav');
  const m4a = path.join(folder, 'spoken.m4a');
  execFileSync('espeak-ng', ['-w', wav, 'Buy some coffee tomorrow']);
  execFileSync('ffmpeg', ['-y', '-loglevel', 'error', '-i', wav, m4a]);
  return { wav, m4a };
}
