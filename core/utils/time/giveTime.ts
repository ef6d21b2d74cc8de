/** Nobody sees such work or waits for it. */
const LIMIT_MS = 10_000;

/** For the last exchange with a server: settles with the work, when its time is over, or as soon as somebody waits for the end. */
export async function giveTime(
  work: Promise<unknown>,
  awaited = new AbortController().signal,
): Promise<void> {
  await new Promise<void>((resolve) => {
    awaited.addEventListener('abort', () => resolve());
    setTimeout(resolve, LIMIT_MS);
    void work.finally(resolve);
  });
}
