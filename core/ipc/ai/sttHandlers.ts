import path from 'node:path';
import type { AudioSource, SpeechModelProgress } from '../../../common/types/ai/speech';
import { attempt, attemptDownload } from '../../services/attempt';
import type { ServiceTable } from '../../services/serviceTable';
import { getShell } from '../../shell';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { requireService } from '../failures';
import { createTryCatchHandler } from '../helpers';

/** Speech to text. */
export function registerSttHandlers(services: ServiceTable): void {
  const { channels } = getShell();
  channels.handle(
    'stt:get-config',
    createTryCatchHandler(services, 'sttService', 'getConfig', '获取STT配置失败'),
  );
  channels.handle(
    'stt:save-config',
    createTryCatchHandler(services, 'sttService', 'saveConfig', '保存STT配置失败'),
  );
  channels.handle(
    'stt:test-connection',
    createTryCatchHandler(services, 'sttService', 'testConnection', '测试STT连接失败'),
  );
  channels.handle('stt:transcribe', (_sender, recording) =>
    attempt('语音转文字', () =>
      requireService(services.sttService).transcribe(findAudio(recording.audioFile), recording.options),
    ),
  );
  channels.handle('stt:prepare-offline', (sender) =>
    attemptDownload('准备离线语音模型', async () => {
      const { offline } = requireService(services.sttService);
      const report = (progress: SpeechModelProgress) => sender.send('stt:model-progress', progress);
      return { success: true, data: await offline.run('prepare', null, null, report) };
    }),
  );
}

/** Recordings are named by their place in the user-data folder, other files by their whole path. */
function findAudio(audio: AudioSource): string | Uint8Array {
  if (typeof audio === 'string') return path.resolve(getUserDataPath(), audio);
  return audio instanceof Uint8Array ? audio : Uint8Array.from(audio);
}
