/*
 * Transcribes audio for plugins and tells them whether transcription is available. Both actions
 * share one permission and need the service to be there. readAudio turns the forms in which audio
 * can arrive into bytes or a path before the service sees it.
 */
import type { Caller, Scope } from './types';
import { required, textOf, unwrapServiceResponse } from './values';

const sttServiceOf = ({ services }: Caller) => required(services.sttService, 'STT 服务不可用或未配置');

export const stt: Scope = {
  permission: 'stt:transcribe',
  checkService: sttServiceOf,
  unknownAction: '未知的 STT RPC 动作',
  actions: {
    transcribe: {
      run: async ({ audioFile }, caller) =>
        sttServiceOf(caller).transcribe(await readAudio(required(audioFile, 'audioFile 是必需的'), caller)),
    },
    isAvailable: {
      run: async (_payload, caller) => {
        const config = unwrapServiceResponse(await sttServiceOf(caller).getConfig(), '获取 STT 配置失败');
        // The offline provider needs no credentials, while others need both an id and a token.
        // With only one of the two, available is false even when enabled is set.
        const isConfigured = config?.provider === 'offline' || Boolean(config?.volcAppId && config.volcToken);
        return {
          available: Boolean(config?.enabled) && isConfigured,
          provider: config?.provider,
          model: 'unknown',
        };
      },
    },
  },
};

/**
 * Bytes are passed on, and an array of numbers such as [82, 73] becomes bytes. Anything else is
 * taken as a path, resolved from the plugin's folder.
 */
async function readAudio(audio: unknown, { plugin, paths }: Caller): Promise<string | Uint8Array> {
  if (audio instanceof Uint8Array) return audio;
  if (audio instanceof ArrayBuffer) return new Uint8Array(audio);
  return Array.isArray(audio) ? Uint8Array.from(audio) : paths.resolve(plugin.folder, textOf(audio));
}
