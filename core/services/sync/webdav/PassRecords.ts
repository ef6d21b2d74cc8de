/** What one pass knows of the remote files, so that it overwrites nothing that it has not seen. */
export class PassRecords {
  /** A strong ETag; empty when the server gives none; null when the file is known to be absent. */
  readonly versions = new Map<string, string | null>();
  readonly readBodies = new Map<string, string>();
  readonly writtenBodies = new Map<string, string>();
  /** Read again a moment ago for a write that is yet to come. */
  readonly justVerified = new Set<string>();

  noteRead(path: string, body: string, etag: string | null): void {
    this.versions.set(path, toVersion(etag));
    this.readBodies.set(path, body);
  }

  noteWritten(path: string, body: string, etag: string | null): void {
    this.versions.set(path, toVersion(etag));
    this.writtenBodies.set(path, body);
  }

  /** What a write is to replace: null for no file. */
  expectedBody(path: string): string | null | undefined {
    return typeof this.versions.get(path) === 'string' ? this.readBodies.get(path) : null;
  }

  /** A file that the pass has never seen may only be created. */
  conditionForWriting(path: string): Readonly<Record<string, string>> {
    const isAbsent = typeof this.versions.get(path) !== 'string';
    return isAbsent ? { 'If-None-Match': '*' } : this.conditionOnVersion(path);
  }

  conditionOnVersion(path: string): Readonly<Record<string, string>> {
    const version = this.versions.get(path);
    return version ? { 'If-Match': version } : {};
  }
}

/** A weak ETag never matches a condition. */
function toVersion(etag: string | null): string {
  return etag && !etag.startsWith('W/') ? etag : '';
}
