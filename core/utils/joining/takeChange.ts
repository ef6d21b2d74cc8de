import type { States } from './states';

/**
 * The state that differs from the first one, or else the later. A missing side has no say. `describe` tells what of them counts.
 */
export function takeChange<State>(
  { base, earlier, later }: States<State | undefined>,
  describe: (state: State) => unknown = (state) => state,
): State | undefined {
  if (earlier === undefined || later === undefined) return later ?? earlier;
  return base !== undefined && describe(later) === describe(base) ? earlier : later;
}
