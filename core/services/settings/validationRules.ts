/**
 * Holds the rules for settings whose value must meet more than its type, and answers the message
 * of a broken one. findRuleViolation looks up the rule by key and gives undefined when there is
 * none or when the value passes. Some rules read numbers from text through readNumber; the
 * noteHistory ones want the real type.
 */
interface ValidationRule {
  readonly accepts: (value: unknown) => boolean;
  /** What the user reads otherwise. */
  readonly message: string;
}

/** What is wrong with a value, for the settings that ask for more than a type. */
export function findRuleViolation(key: string, value: unknown): string | undefined {
  // Asks for own properties only: a key such as 'constructor' would otherwise find an inherited
  // function, which has no accepts.
  const rule = Object.hasOwn(VALIDATION_RULES, key) ? VALIDATION_RULES[key] : undefined;
  return rule?.accepts(value) === false ? rule.message : undefined;
}

const VALIDATION_RULES: Readonly<Record<string, ValidationRule>> = {
  noteHistoryEnabled: {
    accepts: (value) => typeof value === 'boolean',
    message: '历史快照开关必须为布尔值',
  },
  noteHistoryIntervalSeconds: {
    accepts: (value) => isInteger(value, 30, 3600),
    message: '快照间隔须为 30–3600 秒的整数',
  },
  noteHistoryLimit: {
    accepts: (value) => isInteger(value, 1, 500),
    message: '历史版本数量须为 1–500 的整数',
  },
  ai_api_url: {
    // An empty address passes, so the setting can be cleared. Otherwise the scheme must be in
    // lower case with at least one character after it.
    accepts: (value) => !value || (typeof value === 'string' && /^https?:\/\/./.test(value)),
    message: 'API地址必须以 http:// 或 https:// 开头',
  },
  ai_temperature: {
    accepts: (value) => readNumber(value) >= 0 && readNumber(value) <= 2,
    message: '温度参数必须在 0-2 之间',
  },
  ai_limit_max_tokens: {
    accepts: (value) => typeof value === 'boolean' || value === 'true' || value === 'false',
    message: '最大输出限制开关必须为布尔值',
  },
  ai_max_tokens: {
    accepts: (value) => isInteger(readNumber(value), 1, 128_000),
    message: 'Token数必须为 1-128000 的整数',
  },
  auto_save_interval: {
    accepts: (value) => isInteger(readNumber(value), 1000, 300_000),
    message: '自动保存间隔必须在 1000-300000ms 之间',
  },
  sync_interval: {
    accepts: (value) => isInteger(readNumber(value), 30_000),
    message: '同步间隔不能少于 30 秒',
  },
  window_width: {
    accepts: (value) => isInteger(readNumber(value), 400),
    message: '窗口宽度最小 400',
  },
  window_height: {
    accepts: (value) => isInteger(readNumber(value), 300),
    message: '窗口高度最小 300',
  },
};

/**
 * Both limits are included; without a maximum, as for sync_interval, only the lower one counts.
 */
function isInteger(value: unknown, min: number, max = Number.POSITIVE_INFINITY): boolean {
  return typeof value === 'number' && Number.isInteger(value) && value >= min && value <= max;
}

/** A number may come as text. NaN, which is in no range, for everything else. */
function readNumber(value: unknown): number {
  return typeof value === 'number' || typeof value === 'string' ? Number(value) : Number.NaN;
}
