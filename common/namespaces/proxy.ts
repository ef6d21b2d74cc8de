import { ask, request } from '../bridgeMembers';
import type { ResultEnvelope } from '../types/result';
import type { ProxyConfig, ProxyTestResult } from '../types/system/proxy';

export const proxyMembers = {
  getConfig: ask('proxy:get-config')<() => ResultEnvelope<ProxyConfig>>(),
  /** What is left out stays as it is stored. */
  saveConfig: request('proxy:save-config')<(changes: Partial<ProxyConfig>) => ResultEnvelope>(),
  /** Tries a configuration that need not be saved. */
  test: ask('proxy:test')<(config: ProxyConfig) => ResultEnvelope<ProxyTestResult>>(),
} as const;
