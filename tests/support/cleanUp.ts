import { rm } from 'node:fs/promises';

const pending = new Set<() => Promise<void>>();

/**
 * Keeps a clean-up for the end of the test file, in case the test fails before it comes to that itself. Answers the
 * same clean-up, which then runs once, whoever calls it.
 */
export function cleanUpOnce(cleanUp: () => Promise<void>): () => Promise<void> {
  let running: Promise<void> | undefined;
  const once = () => {
    pending.delete(once);
    running ??= cleanUp();
    return running;
  };
  pending.add(once);
  return once;
}

/** The latest first: a program ends before the desktop that it stands on. */
export async function cleanUpAll(): Promise<void> {
  for (const cleanUp of [...pending].reverse()) await cleanUp();
}

/** Also while a browser that has been told to end still writes its last files there. */
export function removeFolder(folder: string): Promise<void> {
  return rm(folder, { recursive: true, force: true, maxRetries: 10 });
}
