const LOOK_MS = 20_000;

/** An interval that counts the hours in which the computer sleeps, while timers stand still. Answers how to end it. */
export function repeatByClock(callback: () => void, periodMs: number): () => void {
  let next = Date.now() + periodMs;
  const look = () => {
    const left = next - Date.now();
    // More than a whole period is left when the clock was put back.
    if (left > LOOK_MS / 2 && left <= periodMs) return;
    next = Date.now() + periodMs;
    callback();
  };
  const timer = setInterval(look, Math.min(periodMs, LOOK_MS));
  return () => clearInterval(timer);
}
