import { randomUUID } from 'node:crypto';

const DATA_URL = /data:image\/[\w.+-]+;base64,[A-Za-z\d+/=]+/g;
/** Shorter ones cost nothing, and the article extractor knows them for placeholders. */
const LEAST_LENGTH = 1024;

/**
 * Puts a short address in the place of each inline image while the page is worked on. The parsers build an attribute
 * letter by letter, which takes gigabytes for some dozen photos.
 */
export class HeldImages {
  private readonly prefix = `data:image/${randomUUID()}/`;
  private readonly urls: string[] = [];

  hold(text: string): string {
    return text.replace(DATA_URL, (url) =>
      url.length < LEAST_LENGTH ? url : `${this.prefix}${this.urls.push(url) - 1};`,
    );
  }

  release(text: string): string {
    const standIn = new RegExp(`${this.prefix}(\\d+);`, 'g');
    return text.replace(standIn, (_standIn, index: string) => this.urls[Number(index)] ?? '');
  }
}
