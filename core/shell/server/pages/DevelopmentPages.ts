import type { PageFile, PageSource } from './PageSource';

/** In development the pages come fresh from the page build server. */
export class DevelopmentPages implements PageSource {
  constructor(readonly origin: string) {}

  async fetch(address: string, accept = '*/*'): Promise<PageFile> {
    // It tells by `accept` whether a style sheet or a module is wanted.
    const answer = await fetch(this.origin + address, { headers: { accept } }).catch(() => undefined);
    if (!answer) {
      const body = Buffer.from(`The page build server does not run at ${this.origin}`);
      return { status: 502, headers: {}, body };
    }
    return {
      status: answer.status,
      headers: {
        'content-type': answer.headers.get('content-type') ?? '',
        'cache-control': answer.headers.get('cache-control') ?? 'no-cache',
      },
      body: Buffer.from(await answer.arrayBuffer()),
    };
  }
}
