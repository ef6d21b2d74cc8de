import { pause } from '../../utils/time/pause';
import { registerEditorFlush } from './saveBarrier';

/** Between two looks whether the word is finished. */
const LOOK_MS = 50;
/** Whoever takes part in a save may wait for the word. */
const FIRST = -2;

/** In which an input method is making a word. */
let field: EventTarget | null = null;

// What only reckons with texts has no page around it.
globalThis.addEventListener?.(
  'compositionstart',
  ({ target }) => {
    field = target;
  },
  true,
);
globalThis.addEventListener?.(
  'compositionend',
  () => {
    field = null;
  },
  true,
);

/** Nobody finishes the word in a window that is about to close. Its letters stay. */
registerEditorFlush(({ reason }) => {
  if (reason === 'close' && isUnderWay() && field instanceof HTMLElement) field.blur();
}, FIRST);

/**
 * For what comes into a text late: a change there would part the word that an input method is making, or be lost with it. Answers
 * nothing when there is none.
 */
export function wordUnderWay(): Promise<void> | undefined {
  return isUnderWay() ? waitForEnd() : undefined;
}

async function waitForEnd(): Promise<void> {
  while (isUnderWay()) await pause(LOOK_MS);
}

/** The end isn't told of a field that has gone. */
function isUnderWay(): boolean {
  return field !== null && field instanceof Node && field.isConnected;
}
