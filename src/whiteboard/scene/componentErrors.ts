import { notifyError } from '../../ui/notify/notify';
import type { DrawingApi } from './componentScene';

/** The component tells of them in a dialog over the whole window, which has no button and no key that closes it. */
export function tellErrors(api: DrawingApi): void {
  api.onChange((_elements, { errorMessage }) => {
    if (typeof errorMessage !== 'string') return;
    api.updateScene({ appState: { errorMessage: null } });
    notifyError(errorMessage);
  });
}
