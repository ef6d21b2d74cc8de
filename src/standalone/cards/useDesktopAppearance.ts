/*
 * Holds the appearance of one card window and joins it with the click-through state. The first
 * value comes from the address, so the first render already has a look; the bridge's answer and
 * later broadcasts replace it. Whether click-through is in force is derived anew from the current
 * appearance, so a preview affects it too.
 */
import { type RefObject, useEffect, useState } from 'react';
import { clickThroughActive, DEFAULT_APPEARANCE } from '../../../common/desktopCardLook';
import type { DesktopCardAppearance } from '../../../common/types/widgets/desktopCard';
import type { WidgetFrameHandle } from '../../widgets/frame/frameTypes';
import { useClickThrough } from './useClickThrough';

export type DesktopLook = ReturnType<typeof useDesktopAppearance>;

/** How all cards on the desktop look and take the mouse. `preview` changes it for this one alone. */
export function useDesktopAppearance(enabled = true, frame?: RefObject<WidgetFrameHandle | null>) {
  // Passed as a function, so the address is read for the first render only.
  const [appearance, preview] = useState(readFromAddress);
  useEffect(() => {
    if (!enabled) return;
    appBridge.widgets.getDesktopAppearance().then(
      (answer) => answer.success && answer.data && preview(answer.data),
      () => {}, // What the address told stays.
    );
    return appBridge.widgets.onDesktopAppearance(preview);
  }, [enabled]);
  return { appearance, preview, ...useClickThrough(enabled && clickThroughActive(appearance), frame) };
}

function readFromAddress(): DesktopCardAppearance {
  // The address overrides field by field: `{"scale":0.9}` changes the scale and leaves the rest at
  // the defaults.
  const usual = { ...DEFAULT_APPEARANCE, blurSupported: true };
  try {
    return { ...usual, ...JSON.parse(new URLSearchParams(location.search).get('appearance') ?? '{}') };
  } catch {
    return usual;
  }
}
