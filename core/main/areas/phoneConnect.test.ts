import { toDataURL } from 'qrcode';
import { beforeEach, expect, it } from 'vitest';
import { PROJECT } from '../../../common/projectAddresses';
import { success } from '../../../common/testAnswers';
import type { AiConfig } from '../../../common/types/ai/ai';
import type { SpeechConfig } from '../../../common/types/ai/speech';
import { useTestPages } from '../../ipc/testPages';
import type { STTService } from '../../services/stt/STTService';
import { createStandIn } from '../../services/testStandIn';
import { type PhoneConnectServices, registerPhoneConnect } from './phoneConnect';

const AI: AiConfig = {
  enabled: true,
  provider: 'custom',
  apiKey: 'ai-key',
  apiUrl: 'https://ai.example.org/v1',
  apiFormat: 'openai',
  model: 'm-1',
  temperature: 1,
  temperatureEnabled: false,
  limitMaxTokens: false,
  maxTokens: 0,
  visionEnabled: false,
  webSearchEnabled: false,
  webSearchProvider: 'custom',
  webSearchApiKey: 'search-key',
  webSearchApiUrl: '',
  webSearchCount: 5,
  autoTitleEnabled: false,
  autoTagsEnabled: false,
  canvasSvgEnabled: false,
};
const SPEECH: SpeechConfig = {
  provider: 'volcengine',
  language: 'auto',
  enabled: true,
  volcAppId: 'app',
  volcToken: 'speech-token',
  volcResourceId: '',
  offline: { ready: false, busy: false },
};
const ACCOUNT = {
  baseUrl: 'https://dav.example.org',
  rootPath: '/Zezar/',
  username: '我',
  password: 'pass',
};

let services: PhoneConnectServices;
/** Gives the services these settings. */
function configure(ai: Partial<AiConfig>, speech: Partial<SpeechConfig> = {}): void {
  services.aiService = {
    // The overrides are spread last, so they win over the defaults.
    getConfig: async () => ({ success: true, data: { ...AI, ...ai } }),
    // The added path shows up in `assistant.u` below, which proves that the link carries the
    // completed address and not the configured one.
    normalizeApiUrl: (url) => `${url}/chat/completions`,
  };
  services.sttService = createStandIn<STTService>({
    getConfig: async () => ({ success: true, data: { ...SPEECH, ...speech } }),
  });
}

const { ask } = useTestPages(() => {
  services = {};
  registerPhoneConnect(services);
});
beforeEach(() => {
  // This writes into the object made by the callback above, so that one must have run first.
  configure({});
  services.syncService = createStandIn({ getConnectionSecrets: () => ACCOUNT });
});

const NO_SPEECH = '还没填火山引擎配置（离线识别不能带到手机）';

// `toEqual` compares the whole answer, so a password or key that slipped into it would fail the
// test.
it('tells what a phone can be given, and no secret', async () => {
  expect(await ask('sync:connect-options')).toEqual(
    success({
      sync: { available: true, username: '我', baseUrl: 'https://dav.example.org' },
      ai: { available: true, label: '自定义接口 · m-1' },
      stt: { available: true, label: '火山引擎' },
    }),
  );
});

// Each row changes the defaults, whose provider is `custom`. The Anthropic format rules out a
// custom provider, but the last row shows that the same setting doesn't count for `openai`.
it.each<[Partial<AiConfig>, object]>([
  [
    { provider: 'qwen', model: '' },
    { available: true, label: '通义千问' },
  ],
  [{ apiKey: '' }, { available: false, reason: '还没填 API Key' }],
  [{ provider: 'anthropic' }, { available: false, reason: '手机版暂不支持 Anthropic 格式' }],
  [{ apiFormat: 'anthropic' }, { available: false, reason: '手机版暂不支持 Anthropic 格式' }],
  [
    { provider: 'openai', apiFormat: 'anthropic' },
    { available: true, label: 'OpenAI · m-1' },
  ],
])('offers the assistant with %j as %j', async (ai, option) => {
  configure(ai);
  expect(await ask('sync:connect-options')).toMatchObject({ data: { ai: option } });
});

it('says what is missing while nothing is set up', async () => {
  // The members are deleted one by one because the handlers hold this object. Assigning a new one
  // to `services` would leave them with the full set.
  for (const name of Object.keys(services)) Reflect.deleteProperty(services, name);
  expect(await ask('sync:connect-options')).toEqual(
    success({
      sync: { available: false, reason: '还没登录同步账号' },
      ai: { available: false, reason: '还没填 API Key' },
      stt: { available: false, reason: NO_SPEECH },
    }),
  );
  // Without a choice only the account is wanted. Its absence isn't listed in `skipped`, and the
  // assistant and speech aren't either, since nobody asked for them.
  expect(await ask('sync:connect-qr')).toEqual(success({ qr: null, included: [], skipped: {} }));
});

/**
 * The expected parts of the link. The order of the keys matters: it decides the JSON text, and
 * with it the picture that is compared.
 */
const account = { u: 'https://dav.example.org', r: '/Zezar/', n: '我', p: 'pass' };
const assistant = { p: 'custom', u: 'https://ai.example.org/v1/chat/completions', k: 'ai-key', m: 'm-1' };
const speech = { i: 'app', k: 'speech-token', r: 'volcengine_short_sentence' };

// The account goes along unless it is refused with `false`; the assistant and speech only go along
// when chosen with `true`.
it.each([
  [undefined, { s: account }, ['sync']],
  [{ ai: true, stt: true }, { s: account, a: assistant, t: speech }, ['sync', 'ai', 'stt']],
  [{ sync: false, stt: true }, { t: speech }, ['stt']],
])('draws a code that carries what %j chooses', async (choice, parts, included) => {
  const data = Buffer.from(JSON.stringify({ v: 1, ...parts })).toString('base64url');
  // The test doesn't decode the picture. It draws the expected link itself and compares the data
  // URLs, so these options must stay the same as those in `drawCode`, with the width of the
  // connect code.
  const qr = await toDataURL(`zezar://connect?d=${data}`, {
    errorCorrectionLevel: 'M',
    margin: 1,
    width: 440,
  });
  expect(await ask('sync:connect-qr', choice)).toEqual(success({ qr, included, skipped: {} }));
});

it('says what it leaves out', async () => {
  configure({ provider: 'anthropic' }, { volcToken: '' });
  services.syncService = createStandIn({ getConnectionSecrets: () => null });
  // Nothing is left to carry, so there is no code at all. Only the assistant and speech give a
  // reason.
  expect(await ask('sync:connect-qr', { ai: true, stt: true })).toEqual(
    success({ qr: null, included: [], skipped: { ai: '手机版暂不支持 Anthropic 格式', stt: NO_SPEECH } }),
  );
});

it('answers failures as values', async () => {
  // The error is thrown while the parts are gathered, and must reach the page as an envelope
  // instead of a rejected request.
  services.syncService = createStandIn({
    getConnectionSecrets: () => {
      throw new Error('数据库未初始化');
    },
  });
  expect(await ask('sync:connect-options')).toEqual({ success: false, error: '数据库未初始化' });
});

it('leads to the phone edition', async () => {
  expect(await ask('sync:phone-download-qr')).toEqual(
    success({ qr: expect.stringMatching(/^data:image\/png;base64,/), url: PROJECT.phoneApp }),
  );
});
