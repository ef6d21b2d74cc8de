import { useEffect, useState } from 'react';
import { type Direction, followProgress, type VaultProgress } from './vaultProgress';
import type { Outcome } from './vaultRequests';

/** One direction's run: whether it goes on, how far it is, and why it failed. */
export function useVaultRun(direction: Direction, request: () => Promise<Outcome>) {
  const [isRunning, setIsRunning] = useState(false);
  const [progress, setProgress] = useState<VaultProgress>();
  const [error, setError] = useState<string>();

  useEffect(
    () =>
      followProgress(direction, (step) => {
        setProgress(step);
        if (step.phase === 'completed') setIsRunning(false);
      }),
    [direction],
  );

  const start = async () => {
    setIsRunning(true);
    setProgress(undefined);
    setError(undefined);
    const outcome = await request();
    if (!outcome.success) setError(outcome.error);
    setIsRunning(false);
  };
  return { isRunning, progress, error, start };
}
