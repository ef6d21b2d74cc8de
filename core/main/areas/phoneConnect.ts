/*
 * Registers three channels: one tells which settings a phone can be given, one draws the code that
 * carries the chosen ones, and one draws the code of the download address. The first two gather
 * the settings afresh at each request, so nothing is cached between them. `describeParts` turns
 * the gathered parts into labels and reasons, while `buildConnectLink` turns them into a link that
 * `drawCode` makes a picture. Failures are answered through `toEnvelope`.
 */
import { PROJECT } from '../../../common/projectAddresses';
import type { AiConfig } from '../../../common/types/ai/ai';
import type { SpeechConfig } from '../../../common/types/ai/speech';
import type { ResultEnvelope } from '../../../common/types/result';
import type { ConnectOptions } from '../../../common/types/sync/phoneConnect';
import { toEnvelope } from '../../ipc/failures';
import type { ServiceTable } from '../../services/serviceTable';
import {
  aiUnavailableReason,
  buildConnectLink,
  type ConnectParts,
  sttUnavailableReason,
} from '../../services/sync/connectPayload';
import { getShell } from '../../shell';

/** Where the settings for a phone come from. */
export interface PhoneConnectServices extends Pick<ServiceTable, 'sttService' | 'syncService'> {
  aiService?: {
    getConfig(): ResultEnvelope<AiConfig> | Promise<ResultEnvelope<AiConfig>>;
    /** Completes the address of a custom provider. */
    normalizeApiUrl?(url: string): string;
  };
}

/**
 * The codes that connect a phone. They carry what synchronising never does: the account itself, and the keys of the
 * assistant and of speech. These secrets leave the core in the picture alone.
 */
export function registerPhoneConnect(services: PhoneConnectServices): void {
  const { channels } = getShell();

  channels.handle('sync:connect-options', () =>
    toEnvelope(async () => describeParts(await gatherParts(services))),
  );
  channels.handle('sync:connect-qr', (_sender, choice) =>
    toEnvelope(async () => {
      const parts = await gatherParts(services);
      // The defaults differ: no choice means the account alone. `{ stt: true }` gives account and
      // speech, `{ sync: false, stt: true }` speech only. A part set to null here is left out of
      // the link.
      const chosen: ConnectParts = {
        sync: choice?.sync === false ? null : parts.sync,
        ai: choice?.ai === true ? parts.ai : null,
        stt: choice?.stt === true ? parts.stt : null,
      };
      // `link` holds the secrets as text, so it is taken out before the rest goes to the page.
      const { link, ...rest } = buildConnectLink(
        chosen,
        (url) => services.aiService?.normalizeApiUrl?.(url) ?? url,
      );
      // Without a link, `qr` takes over its empty value and nothing is drawn.
      return { qr: link && (await drawCode(link, 440)), ...rest };
    }),
  );
  channels.handle('sync:phone-download-qr', () =>
    toEnvelope(async () => ({ qr: await drawCode(PROJECT.phoneApp, 360), url: PROJECT.phoneApp })),
  );
}

async function gatherParts(services: PhoneConnectServices): Promise<ConnectParts> {
  // Missing services give undefined here, which `readConfig` turns into null. A rejection of
  // either one fails the whole request.
  const [ai, stt] = await Promise.all([services.aiService?.getConfig(), services.sttService?.getConfig()]);
  return {
    sync: services.syncService?.getConnectionSecrets() ?? null,
    ai: readConfig<AiConfig>(ai),
    stt: readConfig<SpeechConfig>(stt),
  };
}

/**
 * A missing service, a failed answer and one without data all become null. The error text is
 * dropped, so the page hears the same reason as for settings that were never filled in.
 */
function readConfig<Config>(answered: ResultEnvelope<Config> | undefined): Config | null {
  return (answered?.success && answered.data) || null;
}

const PROVIDER_NAMES: Readonly<Record<string, string>> = {
  openai: 'OpenAI',
  deepseek: 'DeepSeek',
  qwen: '通义千问',
  custom: '自定义接口',
};

function describeParts({ sync, ai, stt }: ConnectParts): ConnectOptions {
  const aiReason = aiUnavailableReason(ai);
  const sttReason = sttUnavailableReason(stt);
  const provider = ai?.provider ?? '';
  // `custom` with model `m-1` becomes `自定义接口 · m-1`. A provider without an entry shows its own id,
  // and a missing model leaves no separator behind.
  const aiLabel = [PROVIDER_NAMES[provider] ?? provider, ai?.model].filter(Boolean).join(' · ');
  return {
    sync: sync
      ? { available: true, username: sync.username, baseUrl: sync.baseUrl }
      : { available: false, reason: '还没登录同步账号' },
    ai: aiReason ? { available: false, reason: aiReason } : { available: true, label: aiLabel },
    stt: sttReason ? { available: false, reason: sttReason } : { available: true, label: '火山引擎' },
  };
}

/**
 * `width` is in pixels. Level `M` still reads with roughly 15% of the code damaged.
 */
async function drawCode(text: string, width: number): Promise<string> {
  const { toDataURL } = await import('qrcode'); // The start should not wait for it.
  return toDataURL(text, { errorCorrectionLevel: 'M', margin: 1, width });
}
