/*
 * Plays the browser's part against a DebuggingPipe over two in-memory streams: a test writes
 * zero-ended JSON to `incoming` and checks what callers and listeners get. Each test starts with a
 * new pipe, so its request ids begin at 1 again, and the answers written here rely on that.
 */
import { once } from 'node:events';
import { PassThrough } from 'node:stream';
import { beforeEach, describe, expect, it } from 'vitest';
import { DebuggingPipe } from './DebuggingPipe';
import { SessionEndedError } from './ProtocolSession';

let incoming: PassThrough;
let outgoing: PassThrough;
let pipe: DebuggingPipe;

beforeEach(() => {
  incoming = new PassThrough();
  outgoing = new PassThrough();
  pipe = new DebuggingPipe(incoming, outgoing);
});

const answer = (message: object) => Buffer.from(`${JSON.stringify(message)}\0`);

describe('DebuggingPipe', () => {
  it('reads messages that come in pieces, several at once, and cut within a character', async () => {
    const heard: unknown[] = [];
    pipe.on('Page.said', (params) => heard.push(params));
    const asked = pipe.send('Browser.getVersion');
    const bytes = Buffer.concat([
      answer({ method: 'Page.said', params: '笔记' }),
      answer({ id: 1, result: '待办' }),
      answer({ method: 'Page.said', params: 'end' }),
    ]);
    // One byte at a time cuts each of the three-byte characters apart, so decoding a piece before
    // its message is whole would garble them.
    for (const byte of bytes) incoming.write(Buffer.from([byte]));
    expect(await asked).toBe('待办');
    // The repeated answers with id 1 find no caller any more and are dropped. Only the two events
    // of each copy are heard: two before and four now make six.
    incoming.write(Buffer.concat([bytes, bytes]));
    await expect.poll(() => heard).toEqual(['笔记', 'end', '笔记', 'end', '笔记', 'end']);
  });

  it('keeps the sessions of pages apart', async () => {
    const heard: string[] = [];
    pipe.on('Page.loaded', () => heard.push('browser'));
    for (const id of ['a', 'b']) pipe.session(id).on('Page.loaded', () => heard.push(id));
    incoming.write(answer({ sessionId: 'b', method: 'Page.loaded' }));
    await expect.poll(() => heard).toEqual(['b']);
  });

  it('lets nobody wait for a page that has gone', async () => {
    const fromPage = pipe.session('a').send('Runtime.evaluate');
    const fromBrowser = pipe.send('Browser.getVersion');
    incoming.write(answer({ method: 'Target.detachedFromTarget', params: { sessionId: 'a' } }));
    await expect(fromPage).rejects.toThrow(SessionEndedError);
    // The id is 2 because all sessions draw on one counter, and the page's request took 1.
    incoming.write(answer({ id: 2, result: 'still there' }));
    expect(await fromBrowser).toBe('still there');
  });

  it('lets nobody wait for a browser that has ended', async () => {
    const asked = pipe.send('Browser.getVersion');
    incoming.destroy();
    await expect(asked).rejects.toThrow(SessionEndedError);
    await expect(pipe.send('Browser.getVersion')).rejects.toThrow(SessionEndedError);
    outgoing.end();
    const [last] = await once(outgoing, 'data');
    expect(String(last).match(/getVersion/g)).toHaveLength(1);
  });
});
