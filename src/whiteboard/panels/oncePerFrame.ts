/** However often it is requested, the work runs once before the next picture. */
export function oncePerFrame(work: () => void) {
  let frame: number | undefined;
  return {
    request: () => {
      frame ??= requestAnimationFrame(() => {
        frame = undefined;
        work();
      });
    },
    cancel: () => frame !== undefined && cancelAnimationFrame(frame),
  };
}
