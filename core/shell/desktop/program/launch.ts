import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { setTimeout as sleep } from 'node:timers/promises';

export interface LaunchOptions {
  readonly env?: NodeJS.ProcessEnv;
  /** Windows: the arguments are already quoted, for programs with rules of their own. */
  readonly isQuoted?: boolean;
}

/** A failure shows within moments; a browser that was not open yet runs until the user closes it. */
const PATIENCE_MS = 2000;

/**
 * Starts a program that outlives this one. Answers its exit code, or undefined when it still runs after a moment. Fails
 * when it cannot be started.
 */
export async function launch(
  command: string,
  args: readonly string[],
  { env, isQuoted }: LaunchOptions = {},
): Promise<number | undefined> {
  const child = spawn(command, args, {
    env,
    detached: true,
    stdio: 'ignore',
    windowsVerbatimArguments: isQuoted,
  });
  const exited = once(child, 'exit').then(([exitCode]) => Number(exitCode ?? 1));
  const outcome = await Promise.race([exited, sleep(PATIENCE_MS, undefined, { ref: false })]);
  child.unref(); // from here on it does not keep this program
  return outcome;
}
