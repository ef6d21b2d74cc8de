import { once } from 'node:events';
import { createServer } from 'node:http';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { findFreePort } from '../../../tests/support/freePort';
import { errorFrame, responseFrame, SpeechCloud } from '../../../tests/support/peers/speechCloud';
import { SettingDAO } from '../../dao/SettingDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { CloudSpeech } from './CloudSpeech';
import { STTService } from './STTService';

/**
 * The resource id is empty on purpose: the tests expect the default cluster in its place.
 */
const ACCOUNT = { volcAppId: 'app-1', volcToken: 'very-secret', volcResourceId: '' };
const AUDIO = Buffer.from('sound');

const settings = new SettingDAO(useTestDatabase());
const cloud = new SpeechCloud();
let stt: STTService;

beforeAll(() => cloud.start());
afterAll(() => cloud.stop());
// The list of received calls is emptied because later tests compare it as a whole. The service is
// made anew so that it points at the local cloud again after a test has replaced it.
beforeEach(() => {
  cloud.received.length = 0;
  stt = new STTService(settings, new CloudSpeech(cloud.origin));
});
afterEach(() => vi.unstubAllEnvs());

it('starts switched off, keeps the token encrypted and never resets what was saved', async () => {
  await stt.initialize();
  expect(settings.get('stt_volc_resource_id')?.value).toBe('volcengine_short_sentence');
  expect(settings.exists('stt_provider')).toBe(false);
  // The file doesn't exist, yet the answer is about the switch: whether the service is enabled is
  // checked before any file is read.
  expect(await stt.transcribe('/no/such.wav')).toEqual({ success: false, error: 'STT功能未启用' });

  await stt.saveConfig({ enabled: true });
  expect(await stt.transcribe(AUDIO)).toMatchObject({ error: '请先配置火山引擎 App ID 和 Access Token' });

  // The empty language comes back as "auto" below, and the empty resource id as the default. The
  // second initialize must leave the saved account alone.
  await stt.saveConfig({ ...ACCOUNT, enabled: true, language: '' });
  await stt.initialize();
  expect(settings.get('stt_volc_token')?.value).toMatch(/^enc:v\d:/);
  expect(await stt.getConfig()).toEqual({
    success: true,
    data: {
      ...ACCOUNT,
      provider: 'volcengine',
      language: 'auto',
      offline: { ready: false, busy: false },
      enabled: true,
      volcResourceId: 'volcengine_short_sentence',
    },
  });
});

it('keeps a token that it cannot read now, and says so', async () => {
  await stt.saveConfig({ ...ACCOUNT, enabled: true });
  // Stands for a token that was encrypted in a way that can't be undone here.
  settings.set('stt_volc_token', 'enc:v9:locked');
  expect(await stt.getConfig()).toMatchObject({ data: { volcToken: '', isTokenUnreadable: true } });
  // The form shows an unreadable token as empty, so saving the form sends an empty one. That must
  // not wipe out the stored value; only a token that is filled in replaces it, as the last save
  // does.
  await stt.saveConfig({ ...ACCOUNT, volcToken: '', enabled: true });
  expect(settings.get('stt_volc_token')?.value).toBe('enc:v9:locked');
  expect(await stt.transcribe(AUDIO)).toMatchObject({ error: expect.stringContaining('密钥环') });
  await stt.saveConfig(ACCOUNT);
  expect(await stt.getConfig()).toMatchObject({ data: { volcToken: ACCOUNT.volcToken } });
});

it("goes through the user's proxy, and speaks only encrypted there", async () => {
  const seen: unknown[] = [];
  // This proxy agrees to the tunnel, notes the target and the first byte that comes through, and
  // then hangs up.
  const proxy = createServer().on('connect', ({ url }, socket) => {
    socket.write('HTTP/1.1 200 OK\r\n\r\n');
    socket.once('data', (bytes: Buffer) => {
      seen.push(url, bytes[0]);
      socket.destroy();
    });
  });
  const port = await findFreePort();
  await once(proxy.listen(port, '127.0.0.1'), 'listening');
  onTestFinished(() => void proxy.close());
  vi.stubEnv('HTTPS_PROXY', `http://127.0.0.1:${port}`);

  // Names under .invalid never resolve, so the connection can't succeed without the proxy. The
  // proxy itself never looks the name up.
  stt = new STTService(settings, new CloudSpeech('https://speech.invalid'));
  expect(await stt.transcribeVolcengine(ACCOUNT, AUDIO)).toMatchObject({
    error: expect.stringContaining('WebSocket 错误'),
  });
  // A TLS connection starts with a record of this type. Unencrypted HTTP would start with a
  // letter, such as the "G" of "GET".
  const tlsHandshake = 0x16;
  expect(seen).toEqual(['speech.invalid:443', tlsHandshake]);
});

describe('the cloud service', () => {
  // Runs after the outer beforeEach, so it saves the account through the new service.
  beforeEach(() => stt.saveConfig({ ...ACCOUNT, enabled: true }));
  const heard = (text: string) => ({ success: true, data: { text } });
  const failed = (error: unknown) => ({ success: false, error });

  it('gets the request and then the whole recording', async () => {
    cloud.recognise = (socket) => socket.send(responseFrame(-1, '好'));
    expect(await stt.transcribe(AUDIO)).toEqual(heard('好'));

    const [call] = cloud.received;
    expect(call).toMatchObject({ path: '/api/v2/asr', headers: { authorization: 'Bearer;very-secret' } });
    // Lists are compared with their length, so exactly two frames must arrive, in this order.
    expect(call?.frames).toMatchObject([{ header: '11101100' }, { header: '11220100', payload: AUDIO }]);
    expect(JSON.parse(String(call?.frames[0]?.payload))).toMatchObject({
      app: { appid: 'app-1', token: 'very-secret', cluster: 'volcengine_short_sentence' },
      user: { uid: 'app-1' },
      audio: { format: 'wav', rate: 16_000, bits: 16, channel: 1 },
      request: { reqid: expect.stringMatching(/^[\da-f-]{36}$/), sequence: 1, nbest: 1 },
    });
  });

  // Each row has the messages that the cloud sends before it closes, and the answer expected from
  // them. In the first row "你" gives way to "你好", and the closing frame without text leaves that
  // in place. If the connection ends after a part, the last text heard still counts; if there was
  // none, it is a failure.
  it.each([
    ['the last text', [responseFrame(1, '你'), responseFrame(2, '你好'), responseFrame(-3)], heard('你好')],
    ['an empty frame', [Buffer.from('1190110000000000', 'hex'), responseFrame(-1, '好')], heard('好')],
    ['a text message', ['{"code":1000,"sequence":-1,"result":[{"text":"好"}]}'], heard('好')],
    ['a part, then the end', [responseFrame(1, '你')], heard('你')],
    ['nothing, then the end', [], failed('连接关闭但未收到识别结果')],
    ['a code of failure', [responseFrame(1, '你', 1013)], failed('识别失败(1013): ')],
    ['a plain error frame', [errorFrame(45_000_001, 'no quota')], failed('识别失败(45000001): no quota')],
    ['an error frame with JSON', [errorFrame(403, '{"message":"no"}')], failed('识别失败(403): no')],
    ['a short frame', [Buffer.from('1190', 'hex')], failed('帧太短')],
    ['a short error frame', [Buffer.from('11f0110000000001', 'hex')], failed('错误帧太短')],
  ])('answers %s', async (_name, messages, expected) => {
    cloud.recognise = (socket) => {
      for (const message of messages) socket.send(message);
      socket.close();
    };
    expect(await stt.transcribe(AUDIO)).toEqual(expected);
  });

  it('is silent, or not there', async () => {
    cloud.recognise = () => {};
    // With 20 ms the test needn't wait for the two minutes that are the default.
    const impatient = new STTService(settings, new CloudSpeech(cloud.origin, 20));
    expect(await impatient.transcribe(AUDIO)).toEqual(failed('识别超时（120s）'));
    // Nothing is expected to listen on this port, so the connection is refused at once.
    const lost = new STTService(settings, new CloudSpeech('http://127.0.0.1:2'));
    expect(await lost.transcribe(AUDIO)).toEqual(
      failed(expect.stringMatching(/^WebSocket 错误: .*ECONNREFUSED/)),
    );
  });

  it('gets no file that would need a missing converter', async () => {
    // With an empty PATH no ffmpeg can be found. The ending is written in capitals to show that
    // its letter case doesn't matter.
    vi.stubEnv('PATH', '');
    expect(await stt.transcribe('/audio/memo.M4A')).toEqual(
      failed('不支持 m4a 格式，且 ffmpeg 不可用。请安装 ffmpeg 或使用 wav/mp3/ogg 格式。'),
    );
    // The refusal comes before any connection is made.
    expect(cloud.received).toEqual([]);
  });

  // The body can outweigh the status: 400 with code 1015 is a success, and 200 with code 1002 is a
  // failure. Where the body is no JSON, as with "<html>", the status is reported.
  it.each([
    [400, '{"resp":{"code":1015}}', { success: true, message: '连接成功（appid=app-1）' }],
    [200, '{"code":1002,"message":"no"}', failed('认证失败(1002): token 或 appid 无效 — no')],
    [401, '<html>', failed('HTTP 401: Unauthorized')],
    [200, '{"code":7,"message":"odd"}', failed('未知响应 code=7: odd')],
  ])('answers the test of an account with %i %s', async (status, body, expected) => {
    cloud.accountAnswer = { status, body };
    expect(await stt.testConnection(ACCOUNT)).toEqual(expected);
    expect(cloud.received).toMatchObject([
      {
        path: '/api/v1/auc/submit',
        body: { app: { token: 'very-secret', cluster: 'volc_auc_common_flash' } },
      },
    ]);
  });
});
