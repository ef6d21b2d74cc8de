import type { Readable } from 'node:stream';

/** A request for an `app://` address, written as stored data and every interface write it. */
export interface AppRequest {
  readonly url: string;
  readonly headers: Readonly<Record<string, string>>;
}

export interface AppResponse {
  readonly status: number;
  readonly headers?: Readonly<Record<string, string>>;
  readonly body?: string | Uint8Array | Readable;
}

/** Changes the headers of an answer before a page gets it. `url` is an `app://` address for what stands behind one. */
export type HeaderHook = (
  url: string,
  headers: Readonly<Record<string, string>>,
) => Readonly<Record<string, string>>;

/** What stands behind the program's own addresses. */
export interface AppAddresses {
  setHandler(handler: (request: AppRequest) => Promise<AppResponse>): void;
  setHeaderHook(hook: HeaderHook): void;
  /** Answers a local file as a stream, with ranges (206) as the request's headers ask for them. */
  fetchFile(path: string, headers: Readonly<Record<string, string>>): Promise<AppResponse>;
}
