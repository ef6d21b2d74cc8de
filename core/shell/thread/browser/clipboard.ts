/*
 * Runs short scripts in a page to reach the clipboard and hands their results back to the caller.
 * Text passes as it is, while pictures cross between the two sides as base64 and become bytes
 * again on arrival.
 */
import type { ClipboardCommands } from '../protocol';
import type { Served } from '../rpc';
import type { UtilityPage } from './UtilityPage';

/** The system's clipboard, by way of a page: it works the same on every system, also while all windows are hidden. */
export function createClipboardCommands(getPage: () => UtilityPage): Served<ClipboardCommands> {
  return {
    readClipboardText: () => getPage().call<string>('() => navigator.clipboard.readText()'),
    async writeClipboardText(text) {
      await getPage().call('(text) => navigator.clipboard.writeText(text)', text);
    },
    async readClipboardImage() {
      // Null, when no item holds a PNG, and an empty text both end as undefined.
      const base64 = await getPage().call<string | null>(readImage);
      return base64 ? Buffer.from(base64, 'base64') : undefined;
    },
    async writeClipboardImage(png) {
      await getPage().call(writeImage, Buffer.from(png).toString('base64'));
    },
  };
}

/**
 * The first item with a PNG wins. A data URL such as "data:image/png;base64,AQI=" is cut after its
 * first comma, which leaves "AQI=".
 */
const readImage = `async () => {
  for (const item of await navigator.clipboard.read()) {
    if (!item.types.includes('image/png')) continue;
    const blob = await item.getType('image/png');
    const reader = new FileReader();
    await new Promise((resolve, reject) => {
      reader.onload = resolve;
      reader.onerror = () => reject(reader.error);
      reader.readAsDataURL(blob);
    });
    return reader.result.slice(reader.result.indexOf(',') + 1);
  }
  return null;
}`;

/**
 * atob gives one character per byte, so "AQI=" becomes the bytes 1 and 2.
 */
const writeImage = `async (base64) => {
  const bytes = Uint8Array.from(atob(base64), (character) => character.charCodeAt(0));
  const blob = new Blob([bytes], { type: 'image/png' });
  await navigator.clipboard.write([new ClipboardItem({ 'image/png': blob })]);
}`;
