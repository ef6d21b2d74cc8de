import { type RefObject, useEffect } from 'react';
import { clamp } from '../../utils/clamp';
import { frameHeight } from './systemFrame';

const SETTLE_MS = 30;

/** The strip above the content is given in the card's own pixels, the content as it is on the screen. */
export function wantedHeight(contentHeight: number, stripHeight: number, scale: number): number {
  return Math.ceil(clamp(stripHeight * scale + contentHeight + 1, 80 * Math.min(1, scale), 900));
}

/** Keeps the window as high as its content. */
export function useAutoFitHeight(
  content: RefObject<HTMLElement | null>,
  stripHeight: number,
  enabled = true,
  scale = 1,
): void {
  useEffect(() => {
    const element = content.current;
    if (!enabled || !element) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const fit = () => {
      const height = element.getBoundingClientRect().height || element.scrollHeight * scale;
      appBridge.window
        .fitHeight(wantedHeight(height, stripHeight, scale) + frameHeight())
        .catch((error) => console.error(error));
    };
    const fitSoon = () => {
      clearTimeout(timer);
      timer = setTimeout(fit, SETTLE_MS);
    };
    const observer = new ResizeObserver(fitSoon);
    observer.observe(element);
    fit(); // Before the window is shown, or it would be seen at its former height.
    return () => {
      observer.disconnect();
      clearTimeout(timer);
    };
  }, [content, stripHeight, enabled, scale]);
}
