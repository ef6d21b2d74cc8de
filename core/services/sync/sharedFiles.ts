import type { RemoteClient } from './RemoteClient';
import type { SentRecord } from './SentRecord';
import { isNotFound } from './webdav/errors';

// The indexes and lists that every device reads. Half of one would stop them all.

interface Place {
  readonly client: RemoteClient;
  readonly sent?: SentRecord;
}

/** Others see the old file or the whole new one, unless the server can't move files and the upload breaks off. */
export async function publishShared({ client, sent }: Place, path: string, value: unknown): Promise<void> {
  await client.publishJson(path, value, (text) => sent?.record([{ path, text }]));
  sent?.forget([path]);
}

/** Finishes an upload of this device first, where it broke off and the server kept half of the file. */
export async function readShared(place: Place, path: string): Promise<unknown> {
  const { client, sent } = place;
  try {
    const value = await client.downloadJson(path);
    sent?.forget([path]);
    return value;
  } catch (error) {
    if (isNotFound(error) || !sent?.has(path)) throw error;
    const whole = sent.findWhole(path, await client.downloadText(path));
    if (whole === undefined) throw error;
    const value: unknown = JSON.parse(whole);
    await publishShared(place, path, value);
    return value;
  }
}
