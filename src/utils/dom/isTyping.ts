/** Whether a key goes into a text, and means nothing else there. */
export function isTyping(target: EventTarget | null): boolean {
  return target instanceof Element && target.matches(':read-write');
}
