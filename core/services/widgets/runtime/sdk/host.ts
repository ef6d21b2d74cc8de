import {
  type FrameMessage,
  type HostMessage,
  isTagged,
  tagged,
} from '../../../../../common/widgetFrame/messages';

/** Taken before the widget runs: a variable of its own that is called `parent` would replace the global. */
const host = window.parent;

export function post(message: FrameMessage): void {
  host.postMessage(tagged(message), '*');
}

/** Other widgets of the page can post here too, and are not heard. */
export function listenToHost(hear: (message: HostMessage) => void): void {
  addEventListener('message', ({ source, data }: MessageEvent<HostMessage>) => {
    if (source === host && isTagged(data)) hear(data);
  });
}
