import type { KeyboardEvent } from 'react';
import type { DrawingComponent } from '../../utils/whiteboards/drawingComponent';
import { writeBelowCards } from '../insertions/writeBelowCards';
import type { DrawingApi } from './componentScene';
import { noteHistory } from './componentSteps';
import { followShapes } from './followShapes';
import { noteImages } from './photos/componentImages';

/** No keyboard has it. */
const STEP_KEY = 'ZezarStep';

/** By itself the component makes no step of a move by the arrow keys, and the next undoing would take the shape away. */
export function registerStep(component: DrawingComponent, api: DrawingApi): void {
  api.registerAction({
    name: 'elementStats', // The component knows the name, but has no action for it.
    label: '',
    trackEvent: false,
    keyTest: ({ key }, _appState, _elements, app) => {
      noteHistory(api, app);
      noteImages(api, app);
      followShapes(component, app);
      writeBelowCards(component, api, app);
      return key === STEP_KEY;
    },
    perform: () => ({ captureUpdate: component.CaptureUpdateAction.IMMEDIATELY }),
  });
}

/** For a released key: a held one moves by many little steps. */
export function endArrowMove(event: KeyboardEvent): void {
  const { key, target, ctrlKey, metaKey } = event;
  if (!key.startsWith('Arrow')) return;
  // It has aligned shapes. The component binds nothing while Ctrl is down, and would take their arrows off them.
  if (ctrlKey || metaKey) {
    event.stopPropagation();
    return;
  }
  // The component has yet to hear of the key, and binds arrows to what they point at now.
  setTimeout(() =>
    target.dispatchEvent(new window.KeyboardEvent('keydown', { key: STEP_KEY, bubbles: true })),
  );
}
