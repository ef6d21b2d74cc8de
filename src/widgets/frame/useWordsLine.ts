import { type RefObject, useLayoutEffect, useRef } from 'react';
import { pause } from '../../utils/time/pause';
import { listPageKeys } from './pressPageKey';

/** A frame that hangs is not waited for. */
const LONGEST_WAIT_MS = 1000;

/**
 * To the program's own script in a widget's frame, which keeps what is typed there after one of the page's keys. The answered
 * function waits until the frame has lost the keyboard, and answers these words.
 */
export function useWordsLine(frame: RefObject<HTMLIFrameElement | null>): () => Promise<string> {
  const line = useRef<MessagePort>(undefined);

  useLayoutEffect(() => {
    let speaker: MessageEventSource | undefined;
    const tellKeys = () => line.current?.postMessage(listPageKeys());
    const listen = ({ source, ports: [port] }: MessageEvent) => {
      // That script speaks first. Whatever comes later can be the widget's, which must not type into the page.
      if (!port || !source || source !== frame.current?.contentWindow || source === speaker) return;
      speaker = source;
      line.current = port;
      port.start();
      tellKeys();
    };
    addEventListener('message', listen);
    addEventListener('blur', tellKeys); // The frame may be getting the keyboard.
    return () => {
      removeEventListener('message', listen);
      removeEventListener('blur', tellKeys);
    };
  }, [frame]);

  return async () => {
    const port = line.current;
    if (!port) return '';
    const words = new Promise<string>((resolve) => {
      port.addEventListener('message', ({ data }: MessageEvent<string>) => resolve(data), { once: true });
    });
    return Promise.race([words, pause(LONGEST_WAIT_MS).then(() => '')]);
  };
}
