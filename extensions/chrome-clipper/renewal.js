/** Zezar writes it beside the files whenever it has changed any of them. */
const VERSION = '.zezar-installed-version';

/** For the worker, when the browser begins to use it. */
export async function noteVersion() {
  await chrome.storage.local.set({ running: await readVersion() });
}

/** The browser goes on with the worker that it has, whatever lies in the folder by now. */
export async function isOutdated() {
  const [{ running }, installed] = await Promise.all([chrome.storage.local.get('running'), readVersion()]);
  return running !== installed;
}

async function readVersion() {
  const answer = await fetch(VERSION).catch(() => undefined);
  return (await answer?.text()) ?? '';
}
