/** A burst is over after this silence. */
const QUIET_MS = 100;
/** One that doesn't end is answered now and then. */
const PATIENCE_MS = 1000;

interface GatheredCall {
  (): void;
  /** Forgets a call that still waits. */
  cancel(): void;
}

/** Runs at the first call of a burst, and once more when it is over: fifty changes cost two loads. */
export function gatherCalls(run: () => void): GatheredCall {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isOutdated = false;
  let burstStart = 0;

  const finish = () => {
    timer = undefined;
    if (isOutdated) run();
    isOutdated = false;
  };
  const call = () => {
    if (timer === undefined) {
      burstStart = Date.now();
      run();
    } else {
      isOutdated = true;
      clearTimeout(timer);
    }
    timer = setTimeout(finish, Math.min(QUIET_MS, Math.max(0, burstStart + PATIENCE_MS - Date.now())));
  };
  const cancel = () => {
    clearTimeout(timer);
    timer = undefined;
    isOutdated = false;
  };
  return Object.assign(call, { cancel });
}
