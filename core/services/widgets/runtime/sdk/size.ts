import { DEFAULT_MAX_HEIGHT } from '../../../../../common/widgetFrame/messages';
import { env } from './env';
import { post } from './host';

let lastHeight = 0;
let isScheduled = false;

/** Keeps the page told how high the content is. */
export function watchSize(): void {
  const observer = new ResizeObserver(scheduleSize);
  observer.observe(document.documentElement);
  if (document.body) observer.observe(document.body);
  scheduleSize();
}

export function scheduleSize(): void {
  if (isScheduled) return;
  isScheduled = true;
  requestAnimationFrame(() => {
    isScheduled = false;
    reportSize();
  });
}

function reportSize(): void {
  const { documentElement: root, body } = document;
  const isFull = env.size === 'full';
  // The root is never lower than the frame, so by its height a frame could only grow.
  const height = isFull || !body ? root.scrollHeight : Math.ceil(body.getBoundingClientRect().height);
  if (!isFull) root.style.overflowY = height > (env.maxHeight ?? DEFAULT_MAX_HEIGHT) ? 'auto' : 'hidden';
  if (height === 0 || Math.abs(height - lastHeight) <= 1) return;
  lastHeight = height;
  post({ type: 'resize', height });
}
