import { useStore } from '../store/useStore';
import { maskOpacityValue } from './panes';

/** How opaque the panes of the main window are now. */
export function usePaneOpacity(): number {
  return useStore(({ maskOpacity, backgroundPattern }) => maskOpacityValue(maskOpacity, backgroundPattern));
}
