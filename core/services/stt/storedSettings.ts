/*
 * Translates between the stored `stt_` rows and `SpeechSettings`. Reading fills gaps with defaults
 * and decrypts the token; writing normalises what was entered and hands the token to
 * `encryptOrKeep` with the stored one. Provider and language have no entry in `DEFAULTS`, so their
 * fallbacks lie in the reading and writing code.
 */
import { trimTexts } from '../../../common/trimTexts';
import type { SpeechSettings } from '../../../common/types/ai/speech';
import type { TypedSetting } from '../../../common/types/system/setting';
import type { SettingDAO } from '../../dao/SettingDAO';
import { decryptValue, encryptOrKeep, isUnreadable } from '../../utils/secrets/secureValue';

export const DEFAULT_CLUSTER = 'volcengine_short_sentence';

const DEFAULTS = {
  stt_enabled: { value: false, type: 'boolean', description: 'STT功能开关' },
  stt_volc_appid: { value: '', type: 'string', description: '火山引擎 App ID' },
  stt_volc_token: { value: '', type: 'string', description: '火山引擎 Access Token' },
  stt_volc_resource_id: {
    value: DEFAULT_CLUSTER,
    type: 'string',
    description: '火山引擎 Cluster ID (一句话识别)',
  },
} as const satisfies Record<string, TypedSetting>;

/**
 * Adds absent rows only; an existing one stays, even if its value is empty.
 */
export function createMissingSettings(settings: SettingDAO): void {
  for (const [key, { value, type, description }] of Object.entries(DEFAULTS)) {
    if (!settings.exists(key)) settings.set(key, value, type, description);
  }
}

export function readSpeechSettings(settings: SettingDAO): SpeechSettings {
  // A missing row and a null value both read as '', which the `||` fallbacks then replace. A
  // boolean true and the text "true" both read as enabled.
  const read = (key: string) => String(settings.get(key)?.value ?? '');
  return trimTexts({
    provider: toProvider(read('stt_provider')),
    language: read('stt_language') || 'auto',
    enabled: read('stt_enabled') === 'true',
    volcAppId: read('stt_volc_appid'),
    volcToken: decryptValue(readToken(settings)),
    volcResourceId: read('stt_volc_resource_id') || DEFAULT_CLUSTER,
  });
}

/** The keyring may be open at the next start. */
export function hasUnreadableToken(settings: SettingDAO): boolean {
  return isUnreadable(readToken(settings));
}

/**
 * Writes all six rows whatever was passed: without `language` it stores 'auto', without `enabled`
 * false. Callers should therefore pass the complete settings.
 */
export function writeSpeechSettings(settings: SettingDAO, entered: Partial<SpeechSettings>): void {
  const config = trimTexts(entered);
  settings.setMultiple({
    stt_provider: { value: toProvider(config.provider), type: 'string' },
    stt_language: { value: config.language || 'auto', type: 'string' },
    stt_enabled: { ...DEFAULTS.stt_enabled, value: Boolean(config.enabled) },
    stt_volc_appid: { ...DEFAULTS.stt_volc_appid, value: config.volcAppId || '' },
    stt_volc_token: {
      ...DEFAULTS.stt_volc_token,
      value: encryptOrKeep(config.volcToken, readToken(settings)),
    },
    stt_volc_resource_id: {
      value: config.volcResourceId || DEFAULT_CLUSTER,
      type: 'string',
      description: '火山引擎 Cluster ID',
    },
  });
}

/**
 * The token as stored, still undecrypted.
 */
function readToken(settings: SettingDAO): string {
  return String(settings.get('stt_volc_token')?.value ?? '');
}

/**
 * Any name but 'offline', even undefined, becomes 'volcengine'.
 */
function toProvider(name: string | undefined): SpeechSettings['provider'] {
  return name === 'offline' ? name : 'volcengine';
}
