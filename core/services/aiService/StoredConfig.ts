/*
 * Maps the configuration to rows of the settings table and back. One table gives each field its
 * row, its kind of value and its initial value; the kinds convert, and for secrets encrypt and
 * decrypt. Reading collects the rows into one object, with initial values where a row is absent.
 * Writing first exchanges what belongs to a provider if the provider changes, then stores the
 * given fields, all in one transaction.
 */
import { trimTexts } from '../../../common/trimTexts';
import type { AiConfig } from '../../../common/types/ai/ai';
import type { SettingType, SettingValue } from '../../../common/types/system/setting';
import type { SettingDAO } from '../../dao/SettingDAO';
import { isEnabledSetting } from '../../utils/isEnabledSetting';
import { decryptValue, encryptValue, isUnreadable } from '../../utils/secrets/secureValue';
import type { Logger } from '../LoggerService';
import { readProviderId } from '../llm/model';
import { DEFAULT_MODEL, PROVIDERS } from './providers';

/** How one kind of value gets into the settings and out again. */
interface Kind<Value> {
  readonly type: SettingType;
  read(stored: SettingValue): Value;
  /**
   * Takes unchecked input and returns it in the form in which it is stored.
   */
  write(given: unknown): SettingValue;
}

interface Setting<Value> {
  readonly key: string;
  readonly kind: Kind<Value>;
  /**
   * Written by createMissing() for settings that are not optional, and used by read() wherever
   * there is no row.
   */
  readonly initial: Value;
  readonly description: string;
  /** There is no row until the user saves one. */
  readonly isOptional?: true;
}

/**
 * Null and undefined become empty text, not the words "null" and "undefined".
 */
const toText = (value: unknown) => String(value ?? '');
/**
 * One function serves both ways, so a value is brought to its permitted form on saving and again
 * on reading.
 */
const textKind = <Value extends string>(read: (value: unknown) => Value): Kind<Value> => ({
  type: 'string',
  read,
  write: read,
});

const SWITCH: Kind<boolean> = { type: 'boolean', read: isEnabledSetting, write: isEnabledSetting };
const NUMBER: Kind<number> = { type: 'number', read: Number, write: Number };
const TEXT = textKind(toText);
/**
 * Encryption happens in write, so a value that is already encrypted must not pass through put()
 * again.
 */
const SECRET: Kind<string> = {
  type: 'string',
  read: (stored) => decryptValue(toText(stored)),
  write: (given) => encryptValue(toText(given)),
};
/**
 * Only reading goes through readProviderId; writing stores the text as given.
 */
const PROVIDER: Kind<AiConfig['provider']> = { ...TEXT, read: readProviderId };
/**
 * Whatever is not 'anthropic' counts as 'openai'.
 */
const FORMAT = textKind((value) => (value === 'anthropic' ? 'anthropic' : 'openai'));
/**
 * An empty value selects the built-in default; an unknown name counts as 'custom'.
 */
const SEARCH_PROVIDER = textKind((value) => (!value || value === 'vevidudo' ? 'vevidudo' : 'custom'));

/** In the order in which they are written. */
// biome-ignore format: a table reads best with one line for each row
const SETTINGS: { readonly [Field in Exclude<keyof AiConfig, 'isKeyUnreadable'>]: Setting<AiConfig[Field]> } = {
  enabled: { key: 'ai_enabled', kind: SWITCH, initial: false, description: 'AI功能开关' },
  provider: { key: 'ai_provider', kind: PROVIDER, initial: 'openai', description: 'AI服务提供商' },
  apiKey: { key: 'ai_api_key', kind: SECRET, initial: '', description: 'AI API密钥' },
  apiUrl: { key: 'ai_api_url', kind: TEXT, initial: '', description: '自定义API地址' },
  model: { key: 'ai_model', kind: TEXT, initial: DEFAULT_MODEL, description: 'AI模型' },
  temperature: { key: 'ai_temperature', kind: NUMBER, initial: 0.7, description: '温度参数' },
  temperatureEnabled: { key: 'ai_temperature_enabled', kind: SWITCH, initial: false, description: '是否发送自定义温度', isOptional: true },
  apiFormat: { key: 'ai_api_format', kind: FORMAT, initial: 'openai', description: '自定义接口格式', isOptional: true },
  limitMaxTokens: { key: 'ai_limit_max_tokens', kind: SWITCH, initial: false, description: '是否限制最大输出token数' },
  maxTokens: { key: 'ai_max_tokens', kind: NUMBER, initial: 2000, description: '最大token数' },
  visionEnabled: { key: 'ai_vision_enabled', kind: SWITCH, initial: false, description: '是否启用图片理解（多模态）', isOptional: true },
  webSearchEnabled: { key: 'web_search_enabled', kind: SWITCH, initial: false, description: '联网搜索开关' },
  webSearchProvider: { key: 'web_search_provider', kind: SEARCH_PROVIDER, initial: 'vevidudo', description: '联网搜索服务商' },
  webSearchApiKey: { key: 'web_search_api_key', kind: SECRET, initial: '', description: '联网搜索 API 密钥' },
  webSearchApiUrl: { key: 'web_search_api_url', kind: TEXT, initial: '', description: '联网搜索自定义端点' },
  webSearchCount: { key: 'web_search_count', kind: NUMBER, initial: 5, description: '联网搜索返回结果数' },
  autoTitleEnabled: { key: 'ai_auto_title_enabled', kind: SWITCH, initial: false, description: '切换笔记时自动 AI 生成空标题' },
  canvasSvgEnabled: { key: 'ai_canvas_svg_enabled', kind: SWITCH, initial: true, description: '是否允许 AI 在画布中绘制 SVG', isOptional: true },
  autoTagsEnabled: { key: 'ai_auto_tags_enabled', kind: SWITCH, initial: false, description: '切换笔记时自动 AI 推荐标签' },
};

/** They belong to the provider that is set. Those of the others wait in rows of their own. */
const BELONGINGS = [
  { owner: 'provider', belonging: 'apiKey' },
  { owner: 'provider', belonging: 'model' },
  { owner: 'webSearchProvider', belonging: 'webSearchApiKey' },
] as const;

/** The assistant's configuration as rows of the settings. */
export class StoredConfig {
  constructor(
    private readonly settings: SettingDAO,
    private readonly logger: Logger,
  ) {}

  createMissing(): void {
    for (const setting of Object.values(SETTINGS)) {
      // An existing row is skipped even if its value is empty, so a field the user has cleared is
      // not filled again.
      if (setting.isOptional || this.settings.exists(setting.key)) continue;
      this.put(setting, setting.initial);
      // Gives the row the change time of a default, so that it does not pass for a newer choice of
      // the user when settings are synced.
      this.settings.markAsDefault(setting.key);
    }
  }

  read(): AiConfig {
    // Fetched in one call; the reads below just pick from the result.
    const rows = this.settings.getMultiple(Object.values(SETTINGS).map(({ key }) => key));
    const read = <Value>({ key, kind, initial }: Setting<Value>): Value => {
      const row = rows[key];
      // The test is for the row, not its value: a stored false, 0 or empty text is kept and not
      // replaced by the initial value.
      return row ? kind.read(row.value) : initial;
    };

    const apiKey = read(SETTINGS.apiKey);
    // The keyring may only be locked for now, so the row is left as it is.
    const isKeyUnreadable = isUnreadable(toText(rows[SETTINGS.apiKey.key]?.value));
    // Judged by the stored text, because the decrypted key alone does not show whether it is
    // missing or unreadable. The field is added to the result only in this case.
    if (isKeyUnreadable) {
      this.logger.warn('AI', 'API key could not be decrypted on this device; keeping stored value');
    }
    return trimTexts({
      enabled: read(SETTINGS.enabled),
      provider: read(SETTINGS.provider),
      apiKey,
      ...(isKeyUnreadable && { isKeyUnreadable }),
      apiUrl: read(SETTINGS.apiUrl),
      model: read(SETTINGS.model),
      temperature: read(SETTINGS.temperature),
      temperatureEnabled: read(SETTINGS.temperatureEnabled),
      apiFormat: read(SETTINGS.apiFormat),
      limitMaxTokens: read(SETTINGS.limitMaxTokens),
      maxTokens: read(SETTINGS.maxTokens),
      visionEnabled: read(SETTINGS.visionEnabled),
      webSearchEnabled: read(SETTINGS.webSearchEnabled),
      webSearchProvider: read(SETTINGS.webSearchProvider),
      webSearchApiKey: read(SETTINGS.webSearchApiKey),
      webSearchApiUrl: read(SETTINGS.webSearchApiUrl),
      webSearchCount: read(SETTINGS.webSearchCount),
      autoTitleEnabled: read(SETTINGS.autoTitleEnabled),
      autoTagsEnabled: read(SETTINGS.autoTagsEnabled),
      canvasSvgEnabled: read(SETTINGS.canvasSvgEnabled),
    });
  }

  /** Fields that are left out stay as they are. */
  write(changes: Readonly<Record<string, unknown>>): void {
    const trimmed = trimTexts(changes);
    // A provider must never be left with the key of another.
    this.settings.inTransaction(() => {
      // Must run before the fields are stored. The exchange needs the old provider, which is still
      // in its row, and it fills the current key row, so a key given in the same call has to be
      // written afterwards to win.
      for (const { owner, belonging } of BELONGINGS) {
        if (trimmed[owner] === undefined) continue;
        this.exchange(SETTINGS[owner], SETTINGS[belonging].key, trimmed[owner]);
      }
      // Goes by the table, so unknown fields in the changes are ignored. An empty text is not
      // undefined and does clear its field.
      for (const [field, setting] of Object.entries(SETTINGS)) {
        if (trimmed[field] !== undefined) this.put(setting, trimmed[field]);
      }
    });
  }

  /** As they are stored: a key that can't be read just now is kept as well. */
  private exchange({ key, kind, initial }: Setting<string>, row: string, given: unknown): void {
    const stored = this.settings.get(key);
    // Both are plain provider ids: the one in force, or the initial one if there is no row, and
    // the one about to be stored.
    const [before, after] = [stored ? kind.read(stored.value) : initial, kind.write(given)];
    // Without this, saving the same provider again would park the current key and leave its row
    // empty.
    if (before === after) return;
    // For 'deepseek', 'ai_api_key' gives 'ai_deepseek_api_key' and 'ai_model' gives
    // 'ai_deepseek_model'.
    const rowOf = (provider: SettingValue) => row.replace(/(api_key|model)$/, `${provider}_$1`);
    // Both rows are read before either is written, so the two values can change places.
    const rows = this.settings.getMultiple([row, rowOf(after)]);
    // Goes straight to the settings and past put(), which would encrypt a stored key a second
    // time. A missing value is written as empty text.
    const put = (name: string, value: SettingValue = '') =>
      this.settings.set(name, value, 'string', rows[row]?.description);
    const current = rows[row]?.value;
    // Used when the new provider has nothing parked: a model becomes the first of its list or,
    // without a list, stays as it is; a key becomes empty.
    const initialValue = row === SETTINGS.model.key ? (firstModel(after) ?? current) : '';
    // From openai to deepseek, the current key goes to 'ai_openai_api_key', and 'ai_api_key' takes
    // what 'ai_deepseek_api_key' held.
    put(rowOf(before), current);
    put(row, rows[rowOf(after)]?.value ?? initialValue);
    // The value is in the current row now. A parked copy left behind would go stale with the next
    // edit.
    this.settings.delete(rowOf(after));
  }

  private put({ key, kind, description }: Setting<unknown>, value: unknown): void {
    // The kind converts here, so callers pass plain values, secrets included.
    this.settings.set(key, kind.write(value), kind.type, description);
  }
}

/** None for a provider whose models only the user knows. */
function firstModel(provider: SettingValue): string | undefined {
  // Undefined for an unknown id as well as for an empty list; exchange() then keeps the current
  // model.
  return PROVIDERS.find(({ id }) => id === provider)?.models[0];
}
