const ends: (() => void)[] = [];

/**
 * For what stands on the page only while the browser copies it: `end` takes it away before the next frame is drawn. What came last goes
 * first, and all at once: an observer of the page that measures it between two ends would have colours fade in that nobody has seen.
 */
export function untilCopied(end: () => void): void {
  if (ends.length === 0) requestAnimationFrame(endCopy);
  ends.push(end);
}

/** Another copy can begin before the next frame, and would take what stands there for the page. */
export function endCopy(): void {
  for (const end of ends.splice(0).reverse()) end();
}
