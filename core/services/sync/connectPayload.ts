import { isRecord } from '../../../common/isRecord';
import type { AiConfig } from '../../../common/types/ai/ai';
import type { SpeechConfig } from '../../../common/types/ai/speech';
import type { ConnectQr } from '../../../common/types/sync/phoneConnect';
import { jsonOrNothing } from '../../utils/jsonOrNothing';

/** How a phone reaches the user's synchronised data. */
export interface SyncAccount {
  readonly baseUrl: string;
  readonly rootPath: string;
  readonly username: string;
  readonly password: string;
}

/** What a phone can be given. Null leaves a part out. */
export interface ConnectParts {
  readonly sync: SyncAccount | null;
  readonly ai: AiConfig | null;
  readonly stt: SpeechConfig | null;
}

interface ConnectLink extends Omit<ConnectQr, 'qr'> {
  /** Null when nothing could be carried. */
  readonly link: string | null;
}

const VERSION = 1;
const LINK_START = 'zezar://connect?d=';

const PARTS = ['sync', 'ai', 'stt'] as const;

const PHONE_PROVIDERS: readonly string[] = ['openai', 'deepseek', 'qwen', 'custom'];

/** Null when the phone can use the assistant's settings. */
export function aiUnavailableReason(ai: AiConfig | null): string | null {
  if (!ai?.apiKey) return '还没填 API Key';
  const isForeign = ai.provider === 'custom' && ai.apiFormat === 'anthropic';
  return isForeign || !PHONE_PROVIDERS.includes(ai.provider) ? '手机版暂不支持 Anthropic 格式' : null;
}

/** Null when the phone can use the speech settings. */
export function sttUnavailableReason(stt: SpeechConfig | null): string | null {
  return stt?.volcAppId && stt.volcToken ? null : '还没填火山引擎配置（离线识别不能带到手机）';
}

/**
 * The link that the phone reads from the screen. It is not encrypted: whoever sees it has the passwords and keys in it.
 */
export function buildConnectLink(
  parts: ConnectParts,
  normalizeUrl: (url: string) => string = (url) => url,
): ConnectLink {
  const aiReason = parts.ai && aiUnavailableReason(parts.ai);
  const sttReason = parts.stt && sttUnavailableReason(parts.stt);
  const carried: ConnectParts = {
    sync: parts.sync,
    ai: aiReason ? null : parts.ai,
    stt: sttReason ? null : parts.stt,
  };
  const included = PARTS.filter((part) => carried[part]);
  return {
    link: included.length > 0 ? LINK_START + encode(carried, normalizeUrl) : null,
    included,
    skipped: { ...(aiReason && { ai: aiReason }), ...(sttReason && { stt: sttReason }) },
  };
}

/** What a link carries, by the rules by which the phone accepts one. Null for any other text. */
export function parseConnectLink(text: string): Readonly<Record<string, unknown>> | null {
  const link = text.trim();
  const encoded = link.slice(LINK_START.length);
  if (!link.startsWith(LINK_START) || !/^[\w-]+$/.test(encoded)) return null;
  const payload = jsonOrNothing(Buffer.from(encoded, 'base64url').toString());
  if (!isRecord(payload) || payload.v !== VERSION) return null;
  const { s: account, a: ai, t: stt } = payload;
  if (account) return isRecord(account) && account.u && account.n && account.p ? payload : null;
  return ai || stt ? payload : null;
}

/** The fields have one letter each, since a smaller code is easier to scan. */
function encode({ sync, ai, stt }: ConnectParts, normalizeUrl: (url: string) => string): string {
  const payload = {
    v: VERSION,
    s: sync ? { u: sync.baseUrl, r: sync.rootPath, n: sync.username, p: sync.password } : undefined,
    a: ai
      ? {
          p: ai.provider,
          u: ai.provider === 'custom' ? normalizeUrl(ai.apiUrl || '') : '',
          k: ai.apiKey,
          m: ai.model || '',
        }
      : undefined,
    t: stt
      ? { i: stt.volcAppId, k: stt.volcToken, r: stt.volcResourceId || 'volcengine_short_sentence' }
      : undefined,
  };
  return Buffer.from(JSON.stringify(payload)).toString('base64url');
}
