/** In the words of the known providers and of relays. Some send them with the status of a busy server. */
const NO_CREDIT =
  /^402\b|insufficient[ _](\w+ )?(balance|quota|credit)|exceeded your current quota|quota exceeded|credit balance is too low|in good standing|free tier of the model|hard limit has been reached|欠费|余额不足|额度(已|不足)/i;
/** Some say it with the status of a wrong question. */
const WRONG_KEY =
  /^401\b|(invalid|incorrect|wrong)[ _](x-)?api[ _-]?key|api key (is )?(not valid|invalid)|authentication_error/i;
/** Each provider and each server at home has its own sentence for a request that the model can't take in whole. */
const TOO_LONG = new RegExp(
  [
    '^413\\b|context[ _-]?(length|window|size|limit)|maximum (model )?length|range of input length',
    '(prompt|input|request|messages?)\\b[^.]{0,40}\\btoo (long|large)',
    '(prompt|input|request|messages?)\\b[^.]{0,60}\\bexceed(s|ed)?\\b[^.]{0,60}\\b(tokens?|length|size)\\b',
    '(上下文|输入|提示词|请求|prompt).{0,12}(超过|超出|超长|过长|太长)|(超过|超出).{0,12}(上下文|最大长度|长度限制)',
  ].join('|'),
  'i',
);
/** Of what may be sent within a minute. The same text is taken a moment later. */
const TOO_FAST = /^429\b|rate limit|per min|频率|速率|每分钟/i;
/** Some measure it by that limit, too, and say so of a text that alone is above it. */
const TOO_MUCH_AT_ONCE = /\btoo (long|large)\b|context|上下文/i;
const WRONG_REQUEST = /^(400|413|415|422)\b/;
const CONTENT_BLOCK =
  /content_filter|content exists risk|inappropriate content|content management policy|blocked|machine outputted|安全|拦截|审核|风控/i;
const TIME_OUT = /超时|timed? ?out/i;
const UNAVAILABLE =
  /\b(429|502|503|504)\b|insufficient_system_resource|bad gateway|gateway timeout|service unavailable|too many requests|rate limit/i;
/** Our own sentences about certificates and networks that want a login. */
const EXPLAINED = /证书|登录/;
export const NO_NETWORK = '网络请求失败，请检查网络或 AI 配置后重试';
const NETWORK = /fetch failed|network|网络|ECONN|ENOTFOUND|ETIMEDOUT|EAI_AGAIN|socket|connection error/i;

/** What the user reads of a failed request. */
export function normalizeModelError(error: unknown): string {
  const message = messageOf(error);
  const text = message || String(error ?? '');
  if (NO_CREDIT.test(text)) return 'AI 服务的额度已用完或账户欠费，请到服务商的网站充值，或查看用量限制';
  if (WRONG_KEY.test(text)) return 'API 密钥无效或已过期，请在 AI 设置中检查';
  if (saysTooLong(text)) return '内容超出了模型一次能读的长度，请新建对话、缩短问题，或换用上下文更长的模型';
  if (text === 'Invalid URL') return 'API 地址格式不正确，应以 https:// 或 http:// 开头';
  if (/^403\b/.test(text)) return 'AI 服务拒绝了请求：密钥可能没有权限，或服务不对当前地区开放';
  if (/^405\b/.test(text)) return '这个 API 地址不接受提问，请在 AI 设置中检查地址和接口格式';
  if (/^404\b/.test(text)) return '找不到这个模型，请在 AI 设置中检查模型名称和 API 地址';
  if (CONTENT_BLOCK.test(text)) return '模型内容审核拦截，请调整表述后重试';
  if (TIME_OUT.test(message)) return message;
  if (UNAVAILABLE.test(text)) return 'AI 服务暂时不可用，请稍后重试';
  if (EXPLAINED.test(message)) return message;
  if (NETWORK.test(text)) return NO_NETWORK;
  return text || '请求失败';
}

/** Less might be accepted. */
export function isTooLong(error: unknown): boolean {
  const text = messageOf(error);
  return saysTooLong(text) && !NO_CREDIT.test(text);
}

/** Whether what was sent would be refused again. All other trouble passes, or has to do with the settings. */
export function isRefusedForGood(error: unknown, hasPictures: boolean): boolean {
  const text = messageOf(error);
  if (NO_CREDIT.test(text) || WRONG_KEY.test(text)) return false;
  if (WRONG_REQUEST.test(text) || CONTENT_BLOCK.test(text) || saysTooLong(text)) return true;
  // A server at home can break down over a picture, each time anew.
  return hasPictures && /^500\b/.test(text);
}

function saysTooLong(text: string): boolean {
  return TOO_LONG.test(text) && (!TOO_FAST.test(text) || TOO_MUCH_AT_ONCE.test(text));
}

/** The user has stopped the request. */
export function abortError(): Error {
  return Object.assign(new Error('已取消生成'), { name: 'AbortError' });
}

export function isAbortError(error: unknown): boolean {
  return error instanceof Error && error.name === 'AbortError';
}

function messageOf(error: unknown): string {
  const hasMessage = typeof error === 'object' && error !== null && 'message' in error;
  return hasMessage && typeof error.message === 'string' ? error.message : '';
}
