/*
 * Checks the exchange of big pictures for smaller copies in a display message, in a card's context
 * and in a transcript block.
 */
import { expect, it } from 'vitest';
import { photoKey } from '../../../../common/chat/photoKey';
import { replacePhotos } from './replacePhotos';

it('puts copies in the place of big pictures, wherever they stand, and changes nothing else', () => {
  // Both are equally long, but `other` gets no copy in the map and so must stay.
  const [big, other] = ['a', 'b'].map((letter) => letter.repeat(800_000));
  const photos = new Map([[photoKey(big ?? ''), 'data:image/jpeg;base64,c21hbGw=']]);
  // Input and expectation share this shape. The text that holds `big` is no data URL, so it stays
  // despite its length.
  const make = (url: string, mimeType: string, data: string) => ({
    messages: [
      {
        role: 'user',
        content: [
          { type: 'text', text: `看 ${big}` },
          { type: 'image_url', image_url: { url } },
        ],
      },
      { role: 'assistant', content: '好', actions: [{ args: null, context: { referenceImages: [url] } }] },
      {
        role: 'user',
        content: [{ type: 'image_url', image_url: { url: `data:image/png;base64,${other}` } }],
      },
    ],
    transcript: [{ role: 'user', requestId: 'r', content: [{ type: 'image', mimeType, data }] }],
  });
  expect(replacePhotos(make(`data:image/png;base64,${big}`, 'image/png', big ?? ''), photos)).toEqual(
    make('data:image/jpeg;base64,c21hbGw=', 'image/jpeg', 'c21hbGw='),
  );
});
