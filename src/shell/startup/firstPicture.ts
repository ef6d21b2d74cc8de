/** Against a browser that never tells. */
const LONGEST_WAIT_MS = 15_000;

/** Settles once the page has been painted. What is loaded before that makes the user wait for the window. */
export async function waitForFirstPicture(): Promise<void> {
  const isPainted = () => performance.getEntriesByName('first-contentful-paint').length > 0;
  const isComing = !document.hidden && PerformanceObserver.supportedEntryTypes.includes('paint');
  if (!isComing || isPainted()) return;
  await new Promise<void>((resolve) => {
    new PerformanceObserver(() => isPainted() && resolve()).observe({ type: 'paint' });
    setTimeout(resolve, LONGEST_WAIT_MS - performance.now());
  });
}
