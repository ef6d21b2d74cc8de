import { spawn } from 'node:child_process';
import { connect } from 'node:net';
import { endProcess } from '../childProcess';
import { waitFor } from '../waitFor';

/** Starts a server of the system and waits until it listens on its port. Answers the way to end it. */
export async function startServerProcess(
  command: string,
  args: readonly string[],
  port: number,
): Promise<() => Promise<void>> {
  // In a group of its own: some servers signal their whole group when they end.
  const child = spawn(command, args, { stdio: ['ignore', 'ignore', 'pipe'], detached: true });
  let output = '';
  let hasEnded = false;
  child.stderr.setEncoding('utf8').on('data', (text: string) => {
    output = (output + text).slice(-2000);
  });
  child.on('error', (error) => {
    output = error.message;
  });
  const endWithTests = () => child.kill();
  process.once('exit', endWithTests);
  child.on('close', () => {
    hasEnded = true;
    process.off('exit', endWithTests);
  });

  await waitFor(command, async () => {
    if (hasEnded) throw new Error(`${command} has ended: ${output}`);
    return (await isListening(port)) || undefined;
  });
  return () => endProcess(child);
}

function isListening(port: number): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect(port, '127.0.0.1', () => {
      socket.destroy();
      resolve(true);
    });
    socket.on('error', () => resolve(false));
  });
}
