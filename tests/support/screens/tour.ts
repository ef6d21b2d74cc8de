import type { Page } from 'playwright-core';
import { waitFor } from '../waitFor';

/** Runs in the page. The event tells a page that has read its preferences already, and takes back a tour that is up. */
const MARK_AS_SEEN = `{
  const key = 'Zezar-prefs';
  const stored = JSON.parse(localStorage.getItem(key)) ?? { version: 1 };
  if (!stored.state?.onboardingSeen) {
    localStorage.setItem(key, JSON.stringify({ ...stored, state: { ...stored.state, onboardingSeen: true } }));
    dispatchEvent(new StorageEvent('storage', { key }));
  }
}`;

/** The first-run tour would cover the page shortly after its start. */
export async function markTourAsSeen(page: Page): Promise<void> {
  await waitFor('the preferences', () =>
    page.evaluate(MARK_AS_SEEN).then(
      () => true,
      () => page.isClosed() || undefined, // else its document is only just coming
    ),
  );
}
