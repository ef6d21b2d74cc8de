import { guardDrops } from './guards/drops';
import { guardKeys } from './guards/keys';
import { guardLinks } from './guards/leaving';
import { guardPointer } from './guards/pointer';
import { guardSelectAll } from './guards/selectAll';

// Runs in every frame inside a page, before the frame's own scripts: what is pressed there is heard there and nowhere
// else.

if (window !== window.top) {
  guardKeys(() => {});
  guardLinks(() => {});
  guardDrops();
  guardPointer();
  guardSelectAll();
  // These reach any server, whatever the frame's policy says.
  for (const name of ['RTCPeerConnection', 'webkitRTCPeerConnection']) Reflect.deleteProperty(window, name);
}
