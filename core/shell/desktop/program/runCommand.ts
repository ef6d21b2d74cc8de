import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { text } from 'node:stream/consumers';

interface CommandOptions {
  readonly env?: NodeJS.ProcessEnv;
  readonly input?: string;
  readonly started?: (processId: number) => void;
}

export interface CommandResult {
  /** Null when a signal ended it. */
  readonly exitCode: number | null;
  readonly output: string;
  readonly errors: string;
}

/** Runs a program with an argument list, never through a shell. Fails when it cannot be started. */
export type RunCommand = (
  command: string,
  args: readonly string[],
  options?: CommandOptions,
) => Promise<CommandResult>;

export const runCommand: RunCommand = async (command, args, { env, input = '', started } = {}) => {
  const child = spawn(command, args, { env, windowsHide: true });
  if (child.pid !== undefined) started?.(child.pid);
  const end = () => child.kill(); // a question that stays open would be answered to nobody
  process.on('exit', end);
  try {
    const ended = once(child, 'close'); // fails with the child's error
    child.stdin.on('error', () => {}); // it may end before it has read everything
    child.stdin.end(input);
    const [output, errors, [exitCode]] = await Promise.all([text(child.stdout), text(child.stderr), ended]);
    return { exitCode, output, errors };
  } finally {
    process.off('exit', end);
  }
};
