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
  return new Writable({ write: (chunk: Buffer, _encoding, done) => void write(chunk, () => done()) });
}
