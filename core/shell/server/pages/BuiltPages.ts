/*
 * Serves pages from a folder on disk. An address loses its query, is decoded and joined to the
 * folder, and is then read whole into memory. What lies outside the folder and what does not exist
 * both end in the same 404, while other read errors reach the caller.
 */
import { readFile } from 'node:fs/promises';
import path from 'node:path';
import { PAGE_ORIGIN } from '../../../../common/addresses';
import { getContentType } from '../../contentTypes';
import type { PageFile, PageSource } from './PageSource';

/** The folder that the build leaves behind. */
export class BuiltPages implements PageSource {
  readonly origin = PAGE_ORIGIN;
  private readonly folder: string;

  constructor(folder: string) {
    this.folder = path.resolve(folder);
  }

  async fetch(address: string): Promise<PageFile> {
    const file = this.locate(address);
    // An empty file still gives a Buffer, which is truthy, so it is answered with 200.
    const body = file && (await readFile(file).catch(ignoreMissing));
    if (!body) return { status: 404, headers: {}, body: Buffer.from('Not found') };
    // The names of assets change with their content.
    const isForever = address.startsWith('/assets/');
    return {
      status: 200,
      headers: {
        'content-type': getContentType(file),
        'cache-control': isForever ? 'public, max-age=31536000, immutable' : 'no-cache',
      },
      body,
    };
  }

  /** Nothing for a path that leads out of the folder. */
  private locate(address: string): string | undefined {
    const [pathname = ''] = address.split('?');
    const file = path.join(this.folder, decodeURIComponent(pathname));
    // The join has already resolved every `..`. The separator keeps out a neighbour such as
    // `pages-old` beside `pages`.
    return file.startsWith(this.folder + path.sep) ? file : undefined;
  }
}

function ignoreMissing(error: NodeJS.ErrnoException): undefined {
  if (error.code === 'ENOENT' || error.code === 'EISDIR' || error.code === 'ENOTDIR') return;
  throw error;
}
