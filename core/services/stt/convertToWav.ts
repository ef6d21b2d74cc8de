import { execFile } from 'node:child_process';
import { mkdtemp, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { promisify } from 'node:util';
import { errorMessage } from '../../../common/errorMessage';

const TIME_LIMIT_MS = 30_000;
const AS_SPEECH_WAV = ['-ar', '16000', '-ac', '1', '-sample_fmt', 's16', '-f', 'wav'];

/** Any recording that ffmpeg can read, as 16 kHz mono WAV. Null where there is no ffmpeg, or it fails. */
export async function convertToWav(inputPath: string, signal?: AbortSignal): Promise<Buffer | null> {
  let folder: string | undefined;
  try {
    folder = await mkdtemp(path.join(tmpdir(), `zezar-stt-${process.pid}-`));
    const output = path.join(folder, `Zezar_stt_${Date.now()}.wav`);
    // A relative name could be taken for an option or for one of ffmpeg's protocols.
    const args = ['-y', '-i', path.resolve(inputPath), ...AS_SPEECH_WAV, output];
    await promisify(execFile)('ffmpeg', args, {
      timeout: TIME_LIMIT_MS,
      killSignal: 'SIGKILL',
      windowsHide: true,
      signal,
    });
    const wav = await readFile(output);
    console.log(`[STT] ffmpeg 转换成功: ${inputPath} -> WAV ${wav.length} bytes`);
    return wav;
  } catch (error) {
    console.warn(`[STT] ffmpeg 转换失败: ${errorMessage(error)}`);
    return null;
  } finally {
    // The next start clears what stays behind.
    if (folder) await rm(folder, { recursive: true, force: true }).catch(() => {});
  }
}
