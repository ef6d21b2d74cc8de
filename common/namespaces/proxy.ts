import { request } from '../bridgeMembers';
import type { ProxyConfig, ProxyTestResult } from '../types/proxy';
import type { ResultEnvelope } from '../types/result';

export const proxyMembers = {
  getConfig: request('proxy:get-config')<() => ResultEnvelope<ProxyConfig>>(),
  saveConfig: request('proxy:save-config')<(config: ProxyConfig) => ResultEnvelope>(),
  /** Tries a configuration that need not be saved. */
  test: request('proxy:test')<(config: ProxyConfig) => ResultEnvelope<ProxyTestResult>>(),
} as const;
