import { findAll, type Root } from './dom';

/** What stands above a word, such as pinyin, would run into it, unless the page has brackets for such places. */
export function writeReadings(root: Root): void {
  for (const reading of findAll(root, 'rt:not(rp + *)')) {
    const text = reading.textContent?.trim();
    reading.replaceWith(text ? `（${text}）` : '');
  }
}
