import { request } from '../bridgeMembers';
import type { ResultEnvelope } from '../types/result';
import type { ProxyConfig, ProxyTestResult } from '../types/system/proxy';

export const proxyMembers = {
  getConfig: request('proxy:get-config')<() => ResultEnvelope<ProxyConfig>>(),
  saveConfig: request('proxy:save-config')<(config: ProxyConfig) => ResultEnvelope>(),
  /** Tries a configuration that need not be saved. */
  test: request('proxy:test')<(config: ProxyConfig) => ResultEnvelope<ProxyTestResult>>(),
} as const;
