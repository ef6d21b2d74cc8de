/*
 * Checks the speech channels against a mocked speech service: answers, the form in which audio
 * reaches the recogniser, progress reports and failures. The service is rebuilt before each test
 * and read from the shared table at each request. Two pages are used where it matters which one
 * gets the progress.
 */
import path from 'node:path';
import { beforeEach, expect, it, vi } from 'vitest';
import type { RequestChannel } from '../../../common/bridge';
import { failure } from '../../../common/testAnswers';
import type { ServiceTable } from '../../services/serviceTable';
import type { STTService } from '../../services/stt/STTService';
import { createStandIn } from '../../services/testStandIn';
import { useTestPages } from '../testPages';
import { registerSttHandlers } from './sttHandlers';

const services: ServiceTable = {};
const pages = useTestPages(() => registerSttHandlers(services));
const { ask } = pages;

const CONFIG = {
  provider: 'offline',
  language: 'auto',
  enabled: true,
  volcAppId: '',
  volcToken: '',
  volcResourceId: '',
  offline: { ready: false, busy: false },
} as const;

/**
 * `transcribe` and `offline.run` are mocks because tests inspect their calls or make them fail;
 * the other methods just give fixed answers.
 */
function createSpeech() {
  return {
    getConfig: async () => ({ success: true, data: CONFIG }) as const,
    saveConfig: async () => ({ success: true, message: '配置已保存' }) as const,
    testConnection: async () => ({ success: true, message: '连接成功' }) as const,
    transcribe: vi.fn<STTService['transcribe']>(async () => ({ success: true, data: { text: '你好' } })),
    offline: {
      run: vi.fn(async (...[, , , onProgress]: Required<Parameters<STTService['offline']['run']>>) => {
        // The callback is the fourth argument. It is called once, before the model is reported as
        // ready, so one push is expected per run.
        onProgress({ status: 'progress', progress: 50 });
        return { ready: true } as const;
      }),
    },
  };
}

let speech: ReturnType<typeof createSpeech>;
beforeEach(() => {
  speech = createSpeech();
  services.sttService = createStandIn({ ...speech, offline: createStandIn(speech.offline) });
});

// Each row holds the channel, its arguments and the whole answer. The result of `offline.run` is
// expected back wrapped in `data`, whereas the service's other answers come back unchanged.
it.each<[RequestChannel, unknown[], unknown]>([
  ['stt:get-config', [], { success: true, data: CONFIG }],
  ['stt:save-config', [CONFIG], { success: true, message: '配置已保存' }],
  ['stt:test-connection', [CONFIG], { success: true, message: '连接成功' }],
  ['stt:transcribe', [{ audioFile: 'audio/rec.webm' }], { success: true, data: { text: '你好' } }],
  ['stt:prepare-offline', [], { success: true, data: { ready: true } }],
])('%s %j answers', async (channel, args, answer) => {
  expect(await ask(channel, ...args)).toEqual(answer);
});

it('finds recordings in the user-data folder and takes other files and bytes as they are', async () => {
  // Resolved so that the path is absolute on every platform; on Windows it gains a drive letter.
  const elsewhere = path.resolve('/elsewhere/call.mp3');
  const options = { any: true };
  await ask('stt:transcribe', { audioFile: 'audio/rec.webm', options });
  await ask('stt:transcribe', { audioFile: elsewhere });
  // Bytes may arrive as a plain array of numbers and must reach the service as a `Uint8Array`;
  // those that already are one keep their content.
  await ask('stt:transcribe', { audioFile: [82, 73] });
  await ask('stt:transcribe', { audioFile: Uint8Array.of(70, 70) });
  // Compares the calls in order. The relative path is joined to the test's user-data folder, the
  // absolute one is left alone, and missing options arrive as `undefined`.
  expect(speech.transcribe.mock.calls).toEqual([
    [path.join(pages.folder, 'audio', 'rec.webm'), options],
    [elsewhere, undefined],
    [Uint8Array.of(82, 73), undefined],
    [Uint8Array.of(70, 70), undefined],
  ]);
});

it('tells the page that downloads the offline model, and no other, how far it is', async () => {
  await pages.askFromOther('stt:prepare-offline');
  // The leading 1 is the window that asked. A report to window 0 as well would add a second entry
  // and fail the test.
  expect(pages.pushed('stt:model-progress')).toEqual([[1, { status: 'progress', progress: 50 }]]);
});

it('answers what the recogniser throws', async () => {
  const busy = new Error('语音模型正在处理，请稍后再试');
  // Both mocks reject one call each with the same error, so the two answers below must carry the
  // same message.
  speech.offline.run.mockRejectedValueOnce(busy);
  speech.transcribe.mockRejectedValueOnce(busy);
  expect(await ask('stt:prepare-offline')).toEqual(failure(busy.message));
  expect(await ask('stt:transcribe', { audioFile: 'a' })).toEqual(failure(busy.message));
  // Looks at the last log entry, which belongs to the transcription because that was asked for
  // last.
  expect(console.error).toHaveBeenLastCalledWith('语音转文字失败:', busy);
});

it.each<[RequestChannel]>([
  ['stt:get-config'],
  ['stt:save-config'],
  ['stt:test-connection'],
  ['stt:transcribe'],
  ['stt:prepare-offline'],
])('%s answers a failure without the service', async (channel) => {
  // Taken away after registration, so the failure has to arise when the request is handled.
  services.sttService = undefined;
  // The same payload goes to each channel, though only the transcription needs an audio file.
  expect(await ask(channel, { audioFile: 'a' })).toEqual(failure('服务尚未初始化，请稍后重试'));
});
