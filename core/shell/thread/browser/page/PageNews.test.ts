/*
 * Plays the browser's side of the debugging pipe to check one order of events: a navigation that
 * arrives together with an older answer must not be overwritten by it.
 */
import { PassThrough } from 'node:stream';
import { expect, it } from 'vitest';
import { DebuggingPipe } from '../DebuggingPipe';
import { PageNews } from './PageNews';

const BLANK = { loaderId: 'blank', url: 'about:blank' };
const NOTE = { loaderId: 'note', url: 'http://zezar.localhost/' };

it('tells of a page that appears in one piece with the answer about the blank one', async () => {
  const incoming = new PassThrough();
  const outgoing = new PassThrough();
  const heard: string[] = [];
  const news = new PageNews(
    new DebuggingPipe(incoming, outgoing),
    1,
    (event) => heard.push(event),
    () => {},
  );
  // One write for several messages, each ended by a zero character, is what makes them arrive in
  // one piece.
  const write = (...messages: object[]) =>
    incoming.write(messages.map((message) => `${JSON.stringify(message)}\0`).join(''));

  // The evaluated value is the response status and whether the document is hidden.
  outgoing.on('data', (data: Buffer) => {
    for (const line of data.toString().split('\0').filter(Boolean)) {
      const { id, method } = JSON.parse(line);
      if (method === 'Page.getFrameTree') {
        write(
          { id, result: { frameTree: { frame: BLANK } } },
          { method: 'Page.frameNavigated', params: { frame: NOTE } },
        );
      } else if (method === 'Runtime.evaluate') write({ id, result: { result: { value: [200, false] } } });
      else write({ id, result: {} });
    }
  });

  await news.start();
  // Were the blank document still the known one, this loaderId would not match and nothing would
  // be emitted.
  write({ method: 'Page.lifecycleEvent', params: { loaderId: NOTE.loaderId, name: 'firstContentfulPaint' } });
  await expect.poll(() => heard).toEqual(['pagePainted']);
});
