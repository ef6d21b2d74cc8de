import { guardDrops } from './guards/drops';
import { guardKeys } from './guards/keys';
import { guardLinks } from './guards/leaving';
import { guardPointer } from './guards/pointer';
import { guardSelectAll } from './guards/selectAll';
import { holdWordsBack } from './holdWordsBack';
import { keepField } from './keepField';

// Runs in every frame inside a page, before the frame's own scripts: what is pressed there is heard there and nowhere
// else. It runs there twice: the second time in a world of its own, where the frame's scripts can neither hear nor play it.

declare global {
  var isApart: boolean | undefined;
}

if (globalThis.isApart) {
  // Only the program's own page gets to hear it. The empty document that comes first has nobody who types.
  if (window !== top && parent === top && location.href !== 'about:blank') {
    holdWordsBack();
    keepField();
  }
} else if (window !== window.top) {
  guardKeys(() => {});
  guardLinks(() => {});
  guardDrops();
  guardPointer();
  guardSelectAll();
  // These reach any server, whatever the frame's policy says.
  for (const name of ['RTCPeerConnection', 'webkitRTCPeerConnection']) Reflect.deleteProperty(window, name);
}
