import { formatElapsed } from '../time/clockTexts';

/** Recordings made in the browser don't tell their length. It finds out when it has to look for this moment. */
const BEYOND_ANY_END = 10_000_000_000;

/** In seconds. */
interface Playback {
  readonly time: number;
  readonly length: number | undefined;
}

export const NOT_STARTED: Playback = { time: 0, length: undefined };

/** Tells where a recording is and how long, also one that has to be measured first. Answers how to end it. */
export function followPlayback(audio: HTMLAudioElement, show: (playback: Playback) => void): () => void {
  const listening = new AbortController();
  const hear = (type: string, answer: () => void) =>
    audio.addEventListener(type, answer, { signal: listening.signal });
  let isMeasuring = false;
  const update = () => {
    if (!isMeasuring) show({ time: audio.currentTime, length: knownLength(audio) });
  };
  hear('timeupdate', update);
  hear('durationchange', update);
  hear('loadedmetadata', () => {
    isMeasuring = knownLength(audio) === undefined;
    if (isMeasuring) audio.currentTime = BEYOND_ANY_END;
  });
  hear('seeked', () => {
    if (!isMeasuring) return;
    isMeasuring = false;
    audio.currentTime = 0;
    update();
  });
  return () => listening.abort();
}

/** As in "0:07 / 1:05". */
export function formatPlayback({ time, length }: Playback): string {
  return `${formatTime(time)} / ${formatTime(length)}`;
}

function knownLength({ duration }: HTMLAudioElement): number | undefined {
  return Number.isFinite(duration) && duration > 0 ? duration : undefined;
}

function formatTime(seconds: number | undefined): string {
  if (seconds === undefined || !Number.isFinite(seconds)) return '–:--';
  return formatElapsed(Math.floor(seconds));
}
