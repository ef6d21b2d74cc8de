import { Writable } from 'node:stream';

/**
 * Answers the one way left to standard output. All else goes to standard error from now on: the console, and what
 * libraries and worker threads write past it.
 */
export function claimStandardOutput(): Writable {
  const { stdout, stderr } = process;
  const write = stdout.write.bind(stdout);
  stdout.write = (...args: unknown[]) => {
    Reflect.apply(stderr.write, stderr, args);
    return true; // whoever is told to wait would listen to the wrong stream
  };
  // A client that has gone leaves broken pipes. Its closed input ends the process in good order.
  for (const stream of [stdout, stderr]) stream.on('error', () => {});
  return new Writable({ write: (chunk: Buffer, _encoding, done) => void write(chunk, () => done()) });
}
