/**
 * Measures the viewport, scroll bars included, anew at each call.
 */
export function windowSize() {
  return { width: window.innerWidth, height: window.innerHeight };
}
