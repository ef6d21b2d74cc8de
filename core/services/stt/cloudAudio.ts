import { readFile } from 'node:fs/promises';
import path from 'node:path';

export interface CloudAudio {
  readonly format: 'wav' | 'mp3' | 'ogg';
  readonly bytes: Uint8Array;
}

/** The files that the service reads as they are, by their extension. */
const FORMATS = new Map<string, CloudAudio['format']>([
  ['wav', 'wav'],
  ['mp3', 'mp3'],
  ['ogg', 'ogg'],
  ['opus', 'ogg'],
]);

/** A recording in a form that the cloud service takes. */
export async function readCloudAudio(
  audio: string | Uint8Array,
  convertToWav: (file: string) => Promise<Uint8Array | null>,
): Promise<CloudAudio> {
  if (audio instanceof Uint8Array) return { format: 'wav', bytes: audio };
  if (typeof audio !== 'string') throw new Error('不支持的音频文件类型');

  const name = path.basename(audio);
  const extension = name.slice(name.lastIndexOf('.') + 1).toLowerCase();
  const format = FORMATS.get(extension);
  if (format) return { format, bytes: await readFile(audio) };

  const bytes = await convertToWav(audio);
  if (bytes) return { format: 'wav', bytes };
  throw new Error(`不支持 ${extension} 格式，且 ffmpeg 不可用。请安装 ffmpeg 或使用 wav/mp3/ogg 格式。`);
}
