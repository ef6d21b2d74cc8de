import { localDay } from '../../../common/dueDay';

const LOOK_MS = 60_000;

/** Calls back within a minute after midnight, and after a change of the clock to another day. Answers how to stop. */
export function onNewDay(callback: () => void): () => void {
  let day = localDay(new Date());
  const look = () => {
    const today = localDay(new Date());
    if (today === day) return;
    day = today;
    callback();
  };
  const timer = setInterval(look, LOOK_MS);
  return () => clearInterval(timer);
}
