/** Keeps the browser from acting on an event. The page's own handlers find it as if nobody had touched it. */
export function refuseDefault(event: Event): void {
  event.preventDefault();
  let isPrevented = false;
  const preventDefault = () => {
    isPrevented = true;
  };
  Object.defineProperties(event, {
    preventDefault: { value: preventDefault },
    defaultPrevented: { get: () => isPrevented },
  });
}
