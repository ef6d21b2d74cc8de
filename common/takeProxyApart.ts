import { trimTexts } from './trimTexts';
import type { ProxyConfig } from './types/system/proxy';

/** A scheme, a login with the host, and a port. Chinese keyboards write a wide colon. */
const ADDRESS = /^(?:[a-z][a-z\d+.-]*:\/\/)?((?:[^@/]*@)?(?:\[[^\]]+\]|[^:：/@]+))(?:[:：](\d+))?\/*$/i;

/** Other programs show a proxy as one address, and people paste it whole into the field for the host. */
export function takeProxyApart(entered: ProxyConfig): ProxyConfig {
  const config = trimTexts(entered);
  const [, host, port] = ADDRESS.exec(config.host) ?? [];
  return host ? { ...config, host, port: port ?? config.port } : config;
}
