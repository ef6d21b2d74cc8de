import path from 'node:path';

/** Reads the folder's `.env` into the process environment. What stands there already wins; no file is no error. */
export function loadEnvironmentFile(folder: string): void {
  try {
    process.loadEnvFile(path.join(folder, '.env'));
  } catch {
    // Most people have none.
  }
}
