import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { PerSecond } from '../../../common/PerSecond';
import { type FrameMessage, type HostMessage, tagged } from '../../../common/widgetFrame/messages';
import { findBridge } from '../../api/bridge';
import { joinEndings } from '../../utils/joinEndings';
import { answerCall, type Caller, isForPage } from './answerCall';
import type { WidgetFrameError } from './frameTypes';
import { pressPageKey } from './pressPageKey';
import { readFrameMessage } from './readFrameMessage';
import { useWordsLine } from './useWordsLine';

export const FLOODING = '不停地发送消息，已停止运行';

type FrameRef = RefObject<HTMLIFrameElement | null>;

const MAX_ERRORS = 20;
/** Within a second, and without calls that were answered: the runtime in the frame waits with the next ones. */
const MOST_MESSAGES = 3000;
/** Notices, questions and notes to open, within a second. */
const MOST_APPEARANCES = 100;

/** The page's end of the talk with one document, for as long as its frame is there. */
export function useFrameConnection(frame: FrameRef, caller: Caller) {
  const [isLoading, setLoading] = useState(true);
  const [isFlooding, setFlooding] = useState(false);
  const [messages] = useState(() => new PerSecond());
  const [appearances] = useState(() => new PerSecond());
  const [height, setHeight] = useState<number>();
  const [errors, setErrors] = useState<readonly WidgetFrameError[]>([]);
  const { env, onEvent } = caller;
  const takeWords = useWordsLine(frame);

  const stop = () => {
    // At once: whatever waits for its turn would stand behind the frame's next messages.
    flushSync(() => setFlooding(true));
    onEvent?.({ type: 'error', message: FLOODING, stack: '', at: Date.now() });
  };
  const receive = useEffectEvent((message: FrameMessage | undefined) => {
    if (messages.add() > MOST_MESSAGES) return stop();
    if (!message) return undefined;
    switch (message.type) {
      case 'rpc':
        if (isForPage(message.method) && appearances.add() > MOST_APPEARANCES) return stop();
        return void serve(frame, message, caller).then(() => messages.takeBack());
      case 'resize':
        return setHeight(message.height);
      case 'error': {
        const error = { message: message.message, stack: message.stack, at: Date.now() };
        setErrors((former) => [...former, error].slice(-MAX_ERRORS));
        return onEvent?.({ type: 'error', ...error });
      }
      case 'key':
        // Only the user presses keys, and they do so where the keyboard is.
        if (document.hasFocus() && document.activeElement === frame.current)
          void pressPageKey(message.press, takeWords);
        return undefined;
      case 'ready':
        setLoading(false);
        postToFrame(frame, { type: 'init', env });
        return onEvent?.(message);
      default:
        return onEvent?.(message);
    }
  });

  // Before the browser can run the document: it says "ready" only once.
  useLayoutEffect(() => {
    const listen = ({ source, data }: MessageEvent) => {
      if (source && source === frame.current?.contentWindow) receive(readFrameMessage(data));
    };
    window.addEventListener('message', listen);
    return () => window.removeEventListener('message', listen);
  }, [frame]);

  useEffect(() => {
    if (!isLoading) postToFrame(frame, { type: 'event', event: 'env', payload: env });
  }, [frame, isLoading, env]);
  useEffect(() => forwardCoreEvents(frame, env.instanceId), [frame, env.instanceId]);

  return { isLoading, isFlooding, height, errors };
}

export function postToFrame(frame: FrameRef, message: HostMessage): void {
  // A sandboxed document has no origin that could be named.
  frame.current?.contentWindow?.postMessage(tagged(message), '*');
}

async function serve(frame: FrameRef, call: Extract<FrameMessage, { type: 'rpc' }>, caller: Caller) {
  const asker = frame.current?.contentWindow;
  // A frame that was moved in the page holds a new document, which counts its calls from 1 again.
  const isGone = () => frame.current?.contentWindow !== asker;
  const answer = await answerCall(call.method, call.params, { ...caller, isGone });
  if (!isGone()) postToFrame(frame, { type: 'rpc-result', id: call.id, ...answer });
}

/** Answers how to end it. */
function forwardCoreEvents(frame: FrameRef, ownId: string): () => void {
  const widgets = findBridge()?.widgets;
  return joinEndings(
    widgets?.onEvent(({ instanceId, event, payload }) => {
      if (instanceId === ownId && typeof event === 'string')
        postToFrame(frame, { type: 'event', event, payload });
    }),
    // Of every instance: a widget may follow the data of those that it reads.
    widgets?.onDataChanged((payload) =>
      postToFrame(frame, { type: 'event', event: 'data-changed', payload }),
    ),
  );
}
