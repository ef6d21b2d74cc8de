/*
 * Runs FeedMedia against a fake core and reads the results from its store. One test covers the
 * order and number of recording requests, the other how previews are sorted into found and failed.
 */
import { expect, it } from 'vitest';
import { noteRecord } from '../../../../common/testRecords';
import { startFakeCore } from '../../../api/fakeCore';
import { toPageNote } from '../../../store/main/notes/noteList';
import { noteToTimelineItem } from '../model/buildTimelineItems';
import { FeedMedia } from './FeedMedia';

it('asks once for each recording, the drawn ones first, and they never wait for the others', async () => {
  const core = startFakeCore({
    'audio:resolve-source': (source) => {
      // Never settles, which keeps the whole batch holding this recording from reaching the store.
      if (source === 'audio/slow.ogg') return new Promise(() => {});
      return source === 'audio/gone.ogg'
        ? { success: false, error: '没有' }
        : { success: true, data: `app://${source}` };
    },
  });
  const items = ['slow', 'gone', 'new'].map((name, id) =>
    noteToTimelineItem(toPageNote(noteRecord({ id, content: `![](audio/${name}.ogg)` }))),
  );
  const media = new FeedMedia();
  const found = () => Object.fromEntries(media.store.getState().audioUrls);

  // Asks for "new" first, then for the batch of all three, where "new" is known already: three
  // requests in total.
  const stop = media.resolve(items.slice(2), items);
  await expect.poll(() => core.requests).toHaveLength(3);
  stop();
  // "gone" is not in the store yet, as its batch still waits for "slow". This call reuses the
  // earlier lookup, so "" arrives without a fourth request.
  media.resolve(items.slice(1), items);

  await expect.poll(found).toEqual({ 'audio/new.ogg': 'app://audio/new.ogg', 'audio/gone.ogg': '' });
  expect(core.asked('audio:resolve-source').flat()).toEqual([
    'audio/new.ogg',
    'audio/slow.ogg',
    'audio/gone.ogg',
  ]);
});

it('tells the previews that are stored from those that are missing', async () => {
  startFakeCore({
    'image:get-path': (file) =>
      file === 'images/whiteboard-preview/a.png'
        ? { success: true, data: file }
        : { success: false, error: '没有' },
  });
  const urls = ['a', 'b'].map((id) => `app://images/whiteboard-preview/${id}.png?t=1`);
  const media = new FeedMedia();

  await Promise.all(urls.map((url) => media.findPreview(url)));

  const { foundPreviews, failedPreviews } = media.store.getState();
  expect([[...foundPreviews], [...failedPreviews]]).toEqual([[urls[0]], [urls[1]]]);
});
