import type { ChildProcess } from 'node:child_process';
import { once } from 'node:events';

/** Asks a process to end and waits until it has; after the time limit it is not asked any more. */
export async function endProcess(child: ChildProcess, timeoutMs = 5000): Promise<void> {
  if (child.exitCode !== null || child.signalCode !== null || child.pid === undefined) return;
  const exited = once(child, 'exit');
  child.kill('SIGTERM');
  const timer = setTimeout(() => child.kill('SIGKILL'), timeoutMs);
  await exited;
  clearTimeout(timer);
}
