/*
 * Sends one finished recording over a WebSocket and hands back the text, or checks an account with
 * a single HTTP request. Both use the same origin and the same authorisation header, but they fail
 * differently: recognition throws, while the account test puts its failure into the result. For
 * recognition the frames are encoded first, then the route is chosen, then the socket is opened
 * and passed to awaitTranscript. Nothing is kept between two calls.
 */
import { randomUUID } from 'node:crypto';
import { type ConnectionOptions, connect } from 'node:tls';
import { type ClientOptions, WebSocket } from 'ws';
import { errorMessage } from '../../../common/errorMessage';
import type { SpeechSettings } from '../../../common/types/ai/speech';
import type { ResultEnvelope } from '../../../common/types/result';
import { withTimeout } from '../../../common/withTimeout';
import { getShell } from '../../shell';
import { fetchAtHome } from '../../utils/fetchAtHome';
import { jsonOrNothing } from '../../utils/jsonOrNothing';
import { withoutSecret } from '../../utils/secrets/withoutSecret';
import { isSparedProxy } from '../network/isSparedProxy';
import { openTunnel } from '../network/requestThroughProxy';
import { judgeAccountTest } from './accountTest';
import { awaitTranscript } from './awaitTranscript';
import type { CloudAudio } from './cloudAudio';
import { encodeAudio, encodeRequest } from './frames';
import { DEFAULT_CLUSTER } from './storedSettings';

const PROXY_LIMIT_MS = 10_000;
const ACCOUNT_LIMIT_MS = 30_000;

export type CloudAccount = Pick<SpeechSettings, 'volcAppId' | 'volcToken' | 'volcResourceId'>;

/** The cloud service's recognition of single recordings. */
export class CloudSpeech {
  constructor(
    private readonly origin = 'https://openspeech.bytedance.com',
    private readonly timeLimitMs = 120_000,
  ) {}

  /** Throws with a message for the user. */
  async recognise(account: CloudAccount, audio: CloudAudio): Promise<string> {
    // Encoded before there is a socket, so a failure here opens no connection and the frames are
    // ready when it opens.
    const frames = await Promise.all([
      encodeRequest(describeRequest(account, audio)),
      encodeAudio(audio.bytes),
    ]);
    const socket = new WebSocket(`${this.origin.replace(/^http/, 'ws')}/api/v2/asr`, {
      headers: authorise(account.volcToken),
      ...(await chooseRoute(new URL(this.origin))),
    });
    // The request has to go before the audio, and the order of the array sees to that.
    socket.once('open', () => {
      for (const frame of frames) socket.send(frame);
    });
    return awaitTranscript(socket, this.timeLimitMs);
  }

  /** Orders the text of a file that can't exist: that costs nothing, and the account is checked first. */
  async testAccount(appid: string, token: string): Promise<ResultEnvelope> {
    try {
      const request = fetchAtHome(`${this.origin}/api/v1/auc/submit`, {
        method: 'POST',
        headers: { ...authorise(token), 'Content-Type': 'application/json' },
        body: JSON.stringify({
          app: { appid, token, cluster: 'volc_auc_common_flash' },
          user: { uid: appid },
          audio: { format: 'wav', url: 'http://audio.invalid/test.wav' },
        }),
      });
      const response = await withTimeout(request, ACCOUNT_LIMIT_MS, '语音服务没有回应，请稍后重试');
      // A body that is no JSON, such as an HTML error page, counts as an empty record, so the
      // status can still be judged.
      const body = jsonOrNothing(await response.text()) ?? {};
      const logged = withoutSecret(JSON.stringify(body), token);
      console.log('[STT] testVolcengine status:', response.status, 'body:', logged);
      return judgeAccountTest(appid, response, body);
    } catch (error) {
      return { success: false, error: withoutSecret(errorMessage(error), token) };
    }
  }
}

/** The socket library knows no proxies. Where the user has set one, it is handed a tunnel. */
async function chooseRoute({ protocol, hostname, port }: URL): Promise<ClientOptions & ConnectionOptions> {
  // An origin with plain http gets neither a tunnel nor the shell's certificates.
  if (protocol !== 'https:') return {};
  const trust = { secureContext: getShell().network.getSecureContext() };
  const proxy = process.env.HTTPS_PROXY;
  // URL leaves the port empty when it is the default one, so 443 has to be filled in here and for
  // the tunnel.
  if (!proxy || isSparedProxy(hostname, port || '443')) return trust;
  const tunnel = await openTunnel(new URL(proxy), `${hostname}:${port || 443}`, PROXY_LIMIT_MS);
  // The tunnel carries no host name of its own. TLS needs servername to ask for the right
  // certificate and to check it.
  return { createConnection: () => connect({ ...trust, socket: tunnel, servername: hostname }) };
}

/**
 * A semicolon stands between the scheme and the token, not the usual space.
 */
function authorise(token: string) {
  return { Authorization: `Bearer;${token}` };
}

/**
 * An empty resource id falls back to the default cluster. Each call gets a new reqid, and of the
 * audio fields only the format varies.
 */
function describeRequest({ volcAppId, volcToken, volcResourceId }: CloudAccount, { format }: CloudAudio) {
  return {
    app: { appid: volcAppId, token: volcToken, cluster: volcResourceId || DEFAULT_CLUSTER },
    user: { uid: volcAppId },
    audio: { format, rate: 16_000, bits: 16, channel: 1 },
    request: {
      reqid: randomUUID(),
      sequence: 1,
      nbest: 1,
      workflow: 'audio_in,resample,partition,vad,fe,decode,itn,nlu_punctuate',
    },
  };
}
