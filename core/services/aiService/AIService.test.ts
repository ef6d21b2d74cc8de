/*
 * Drives the service with a test database, a model server and a mocked logger. The first group
 * saves and reads the configuration and looks at the raw rows behind it. The later tests cover the
 * request limit, the refusals before a request goes out, and the replies in each model format. The
 * service is built anew for each test, after the environment points at a temporary home.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { AiProviderId } from '../../../common/types/ai/ai';
import { MODEL_FORMATS, MODEL_KEY } from '../../../tests/support/peers/modelServer';
import { useModelServer } from '../../../tests/support/peers/useModelServer';
import { SettingDAO } from '../../dao/SettingDAO';
import { DEFAULT_CHANGE_TIME } from '../../dao/schema';
import { useTestDatabase } from '../../dao/testDatabase';
import { isSyncableSetting } from '../sync/storage/syncableSettings';
import { AIService } from './AIService';

const settings = new SettingDAO(useTestDatabase());
const server = useModelServer();
const logger = { info: vi.fn(), warn: vi.fn(), error: vi.fn() };
const HELLO = [{ role: 'user', content: '你好' }] as const;
let service: AIService;

// No shell is installed, as in the stand-alone server: the key for the secrets lies under the home folder.
beforeEach(async () => {
  // The environment is redirected before initialize() runs, since that call already passes the
  // initial values of the key rows through encryptValue.
  const home = mkdtempSync(path.join(tmpdir(), 'zezar-home-'));
  for (const name of ['HOME', 'APPDATA']) vi.stubEnv(name, home);
  service = new AIService(settings, logger);
  await service.initialize();
  // Vitest runs a function returned from beforeEach as the cleanup of that test.
  return () => rmSync(home, { recursive: true });
});
afterEach(() => {
  vi.unstubAllEnvs();
  vi.useRealTimers();
});

describe('the configuration', () => {
  test('starts switched off, and a later start resets nothing', async () => {
    expect(service.readConfig()).toMatchObject({ enabled: false, temperature: 0.7, canvasSvgEnabled: true });
    // An optional setting gets no row at the start; the true read above comes from the initial
    // value in the settings table.
    expect(settings.exists('ai_canvas_svg_enabled')).toBe(false);
    // Or a new computer would switch it off on the others.
    expect(settings.get('ai_auto_title_enabled')?.updated_at).toBe(DEFAULT_CHANGE_TIME);
    await service.saveConfig({ model: 'mine', canvasSvgEnabled: false });
    // The second start finds the rows in place and skips them, so the saved values survive.
    await service.initialize();
    expect(service.readConfig()).toMatchObject({ model: 'mine', canvasSvgEnabled: false });
  });

  test('is saved in part, with its keys encrypted', async () => {
    const changed = vi.fn();
    // This save comes before the listener is attached, so the event counted below belongs to the
    // second save alone. The spaces and the line break around the key are trimmed away.
    await service.saveConfig({ enabled: true, apiKey: ' first-secret\n', webSearchApiKey: 'second-secret' });
    service.on('config-changed', changed);
    expect(await service.saveConfig({ model: 'mine' })).toEqual({ success: true, message: '配置已保存' });

    // The event carries the changes, not the whole configuration.
    expect(changed).toHaveBeenCalledExactlyOnceWith({ model: 'mine' });
    expect(await service.getConfig()).toMatchObject({
      data: { enabled: true, model: 'mine', apiKey: 'first-secret', webSearchApiKey: 'second-secret' },
    });
    expect(JSON.stringify(settings.getAll())).not.toContain('-secret');
  });

  test('leaves each provider its own model, and gives a new one the first of its list', async () => {
    await service.saveConfig({ model: 'mine' });
    const choose = async (provider: AiProviderId) => {
      await service.saveConfig({ provider });
      return service.readConfig().model;
    };
    // The switch to deepseek finds no parked model and takes the first of that provider's list.
    // The custom provider has no list, so it keeps the model that was set just before, again
    // 'deepseek-flash'.
    expect([await choose('deepseek'), await choose('custom')]).toEqual(['deepseek-flash', 'deepseek-flash']);
    // The provider is the same as before, so nothing is exchanged and 'home' simply replaces the
    // current model.
    await service.saveConfig({ provider: 'custom', model: 'home' });
    // Both values come back from parked rows: 'mine' was put aside on leaving openai, 'home' on
    // leaving custom.
    expect([await choose('openai'), await choose('custom')]).toEqual(['mine', 'home']);
    const rows = Object.keys(settings.getAll()).filter((key) => key.endsWith('_model'));
    // Neither the current model row nor the parked ones may be synced.
    expect(rows.filter((key) => isSyncableSetting(key))).toEqual([]);
  });

  test('leaves each provider its own key, and gives none to another', async () => {
    await service.saveConfig({ apiKey: 'first-secret', webSearchApiKey: 'search-secret' });
    await service.saveConfig({ provider: 'deepseek', webSearchProvider: 'custom' });
    // Neither new provider has a parked key, so both fields read as empty instead of showing the
    // key of the provider before.
    expect(service.readConfig()).toMatchObject({ apiKey: '', webSearchApiKey: '' });
    // Naming the current provider again exchanges nothing; the key is just written.
    await service.saveConfig({ provider: 'deepseek', apiKey: 'second-secret' });
    await service.saveConfig({ provider: 'openai', webSearchProvider: 'vevidudo' });
    expect(service.readConfig()).toMatchObject({ apiKey: 'first-secret', webSearchApiKey: 'search-secret' });
    // With provider and key in one call, the exchange goes first and the given key is written over
    // its result.
    await service.saveConfig({ provider: 'qwen', apiKey: 'third-secret' });
    expect(service.readConfig().apiKey).toBe('third-secret');
    await service.saveConfig({ provider: 'deepseek' });
    expect(service.readConfig().apiKey).toBe('second-secret');
    // The parked rows are searched too: keys are moved in their encrypted form.
    expect(JSON.stringify(settings.getAll())).not.toContain('-secret');
  });

  test('keeps a key that cannot be read here', async () => {
    // This has the form of an encrypted value, but it cannot be decrypted with the key of this
    // test.
    settings.set('ai_api_key', 'enc:v1:b3RoZXI=');
    await service.saveConfig({ enabled: true });
    expect(service.readConfig()).toMatchObject({ apiKey: '', isKeyUnreadable: true });
    expect(await service.chat([])).toMatchObject({ error: expect.stringContaining('密钥环') });
    // Saving another field must not touch the key row, or a key that becomes readable later would
    // be lost.
    expect(settings.get('ai_api_key')?.value).toBe('enc:v1:b3RoZXI=');
    expect(logger.warn).toHaveBeenCalled();
  });
});

test('twenty requests are admitted in any minute, and refused ones do not count', () => {
  vi.useFakeTimers();
  const admit = () => service._checkRateLimit();
  admit();
  vi.advanceTimersByTime(59_999);
  // One request at 0 ms and nineteen at 59,999 ms fill the twenty places, so the next one is
  // refused.
  for (let count = 1; count < 20; count++) admit();
  expect(admit).toThrow('AI请求过于频繁，请稍后再试');
  // At 60,000 ms the first request leaves the window and frees one place. Had the refused request
  // counted, it would have taken that place.
  vi.advanceTimersByTime(1);
  expect(admit).not.toThrow();
  expect(admit).toThrow();
});

// The steps follow the order of the checks: the switch, then the key, then the address.
test('nothing is asked without the switch, a key and an address', async () => {
  expect(await service.chat(HELLO)).toEqual({ success: false, error: 'AI功能未启用' });
  await service.saveConfig({ enabled: true });
  expect(await service.chat(HELLO)).toEqual({ success: false, error: '请先配置API密钥' });
  await service.saveConfig({ provider: 'custom', apiKey: MODEL_KEY });
  // chat() has no check of its own for the address; the refusal arises inside generate() and comes
  // back through the catch block.
  expect(await service.chat(HELLO)).toEqual({ success: false, error: '请先配置自定义API地址' });
});

describe.each(MODEL_FORMATS)('in the %s format', (format) => {
  test('unsaved settings are tried', async () => {
    // The first reply is cut off and still counts as a success, because a connection test does not
    // look at the finish reason.
    server.reply({ content: 'Hi', finishReason: 'length' }, { error: { message: 'Bad key' }, status: 401 });
    const config = { ...server.config(format), model: '' };
    expect(await service.testConnection(config)).toEqual({ success: true, message: '自定义连接测试成功' });
    // The empty model falls back to the default one, as the custom provider lists none.
    expect(server.requests[0]?.body).toMatchObject({ model: 'gpt-5.6-terra', max_tokens: 10 });
    expect(await service.testConnection(config)).toEqual({
      success: false,
      error: expect.stringContaining('API 密钥无效'),
    });
  });

  test("the user's limit cuts a reply for good, unless the caller sets it aside", async () => {
    await service.saveConfig({ ...server.config(format), limitMaxTokens: true, maxTokens: 50 });
    const cut = { content: '前半', finishReason: 'length' };
    // The first call uses up one reply, the second call two: a cut one and its continuation.
    server.reply(cut, cut, '后半');
    expect(await service.chat(HELLO)).toMatchObject({ error: expect.stringContaining('被 token 上限截断') });
    expect(await service.chat(HELLO, { bypassTokenLimit: true })).toMatchObject({
      data: { content: '前半后半' },
    });
    // Only the first request carries the user's limit of 50. The other two belong to the call that
    // set it aside.
    expect(server.requests.map(({ body }) => body.max_tokens === 50)).toEqual([true, false, false]);
  });

  test('a reply without text, and a stop, are failures', async () => {
    await service.saveConfig(server.config(format));
    // A reply of blanks counts as empty, and reasoning without an answer gets a message of its
    // own.
    server.reply(' ', { content: '', reasoning: '想' });
    expect(await service.chat(HELLO)).toMatchObject({ error: expect.stringContaining('模型返回空正文') });
    expect(await service.chat(HELLO)).toMatchObject({ error: expect.stringContaining('模型仅返回推理过程') });
    expect(await service.chat(HELLO, { signal: AbortSignal.abort() })).toMatchObject({ error: '已停止生成' });
    // The signal was aborted beforehand, so the third call sent nothing.
    expect(server.requests).toHaveLength(2);
  });
});
