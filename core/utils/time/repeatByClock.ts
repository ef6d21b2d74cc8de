const LOOK_MS = 20_000;

/** An interval that counts the hours in which the computer sleeps, while timers stand still. Answers how to end it. */
export function repeatByClock(callback: () => void, periodMs: number): () => void {
  let next = Date.now() + periodMs;
  let lastLook = Date.now();
  const look = () => {
    const now = Date.now();
    const hasSlept = now - lastLook > 2 * LOOK_MS;
    lastLook = now;
    const left = next - now;
    // More than a whole period is left when the clock was put back.
    if (left > LOOK_MS / 2 && left <= periodMs) return;
    if (hasSlept) return; // the network takes some seconds to come back
    next = now + periodMs;
    callback();
  };
  const timer = setInterval(look, Math.min(periodMs, LOOK_MS));
  return () => clearInterval(timer);
}
