import { useEffect } from 'react';
import { createStore, useStore } from 'zustand';
import type { LongWorkEnding } from '../../../../common/types/system/longWork';
import { runLongWork, useIsRunning } from '../../../store/longWork';
import { type Direction, followProgress, type VaultProgress } from './vaultProgress';
import type { Outcome } from './vaultRequests';
import { summarize, VAULT_WORDS } from './vaultWords';

interface VaultRun {
  readonly progress?: VaultProgress;
  readonly error?: string;
}

/** They outlive the tab, as the work does: who comes back sees how far it is, or how it went. */
const runs = { import: createStore<VaultRun>(() => ({})), export: createStore<VaultRun>(() => ({})) };
const WORKS = { import: 'vaultImport', export: 'vaultExport' } as const;

/** The directions whose cards are on the screen. */
const shown = new Set<Direction>();

/** One direction's run: whether it goes on, how far it is, and why it failed. */
export function useVaultRun(direction: Direction, request: () => Promise<Outcome>) {
  const isRunning = useIsRunning(WORKS[direction]);
  const run = useStore(runs[direction]);
  useEffect(() => {
    shown.add(direction);
    return () => void shown.delete(direction);
  }, [direction]);

  const start = () =>
    runLongWork(WORKS[direction], () => runVault(direction, request), {
      // The card tells the same, with more room.
      isShown: () => shown.has(direction),
    });
  return { ...run, isRunning, start };
}

async function runVault(
  direction: Direction,
  request: () => Promise<Outcome>,
): Promise<LongWorkEnding | undefined> {
  const run = runs[direction];
  run.setState({ progress: undefined, error: undefined });
  const stopFollowing = followProgress(direction, (progress) => run.setState({ progress }));
  const outcome = await request();
  stopFollowing();
  if (!outcome.success) run.setState({ error: outcome.error });
  return describe(direction, run.getState());
}

function describe(direction: Direction, { progress, error }: VaultRun): LongWorkEnding | undefined {
  const { verb } = VAULT_WORDS[direction];
  if (error !== undefined) return { severity: 'error', message: `${verb}失败：${error}` };
  if (progress?.phase !== 'completed') return undefined;
  const { severity, lines } = summarize(direction, progress);
  return { severity, message: lines.join('\n') };
}
