/** So long the page may show an old time after the computer has slept. */
const LOOK_MS = 5000;

/** Calls back when another value is read from the clock than before. Answers how to stop. */
export function followClock(read: () => unknown, callback: () => void): () => void {
  let last = read();
  const look = () => {
    const now = read();
    if (now === last) return;
    last = now;
    callback();
  };
  const timer = setInterval(look, LOOK_MS);
  return () => clearInterval(timer);
}
