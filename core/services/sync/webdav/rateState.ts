import { readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { isRecord } from '../../../../common/isRecord';
import { isNutstoreHost } from '../../../../common/webDavHost';
import { getShell } from '../../../shell';

/** How far a provider's patience is used up. It outlasts a restart, as the provider's own count does. */
export interface RateState {
  requestCount: number;
  requestWindowStart: number;
  /** 0 while the server has asked for no pause. */
  rateLimitedUntil: number;
  consecutive429: number;
}

export const WINDOW_MS = 30 * 60_000;

export function loadRateState(host: string, now: number): RateState {
  const state = { requestCount: 0, requestWindowStart: now, rateLimitedUntil: 0, consecutive429: 0 };
  const saved = readSaved();
  // Files without a host are from the time when there was one provider.
  if (!saved || !(saved.host ? saved.host === host : isNutstoreHost(host))) return state;

  const { requestCount, requestWindowStart: start, rateLimitedUntil: until, consecutive429 } = saved;
  if (typeof start === 'number' && start <= now && now - start < WINDOW_MS) {
    state.requestWindowStart = start;
    state.requestCount = typeof requestCount === 'number' ? requestCount : 0;
  }
  if (typeof until === 'number' && until > now) {
    state.rateLimitedUntil = until;
    state.consecutive429 = typeof consecutive429 === 'number' ? consecutive429 : 1;
  }
  return state;
}

export function saveRateState(host: string, state: RateState, now: number): void {
  try {
    const file = findFile();
    if (file) writeFileSync(file, JSON.stringify({ host, ...state, savedAt: now }));
  } catch {
    // A count that is lost costs a pause at worst; it must not fail a request.
  }
}

function readSaved() {
  try {
    const file = findFile();
    const saved: unknown = file && JSON.parse(readFileSync(file, 'utf8'));
    return isRecord(saved) ? saved : undefined;
  } catch {
    return undefined;
  }
}

function findFile(): string | undefined {
  const { isPresent, program } = getShell();
  return isPresent ? path.join(program.getPath('userData'), 'webdav-rate-limit.json') : undefined;
}
