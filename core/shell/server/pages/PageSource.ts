export interface PageFile {
  readonly status: number;
  readonly headers: Readonly<Record<string, string>>;
  readonly body: Buffer;
}

/** Where pages, their scripts and their styles come from. */
export interface PageSource {
  /** `address` begins with the path; `accept` is what the browser says it wants. */
  fetch(address: string, accept?: string): Promise<PageFile>;
  /** Where the files really come from. */
  readonly origin: string;
}
