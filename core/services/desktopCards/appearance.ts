/*
 * Stores the look of the desktop cards as JSON under one settings key. Reading and writing both go
 * through `normalise`, so a stored value that was edited or damaged still yields numbers within
 * their ranges. Blur stays off either way.
 */
import { APPEARANCE_RANGES, DEFAULT_APPEARANCE } from '../../../common/desktopCardLook';
import { fieldsOf } from '../../../common/isRecord';
import type { DesktopCardAppearance, DesktopCardSettings } from '../../../common/types/widgets/desktopCard';
import { jsonOrNothing } from '../../utils/jsonOrNothing';
import type { CardSettings } from './PinnedCards';

const KEY = 'desktop_widgets_appearance';

export function readAppearance(settings: CardSettings): DesktopCardAppearance {
  const value = settings.get(KEY)?.value;
  const stored: unknown = typeof value === 'string' ? jsonOrNothing(value) : value;
  return { ...normalise(fieldsOf(stored)), blurSupported: false };
}

export function writeAppearance(settings: CardSettings, appearance: DesktopCardSettings): void {
  settings.set(KEY, JSON.stringify(normalise(appearance)), 'string', '桌面卡片外观（仅本机）');
}

function normalise(given: Partial<Record<keyof DesktopCardSettings, unknown>>): DesktopCardSettings {
  // A missing field becomes NaN and takes the default, while null becomes 0 and is clamped like a
  // number that was set.
  const readNumber = (name: keyof typeof APPEARANCE_RANGES) => {
    const value = Number(given[name]);
    const { min, max } = APPEARANCE_RANGES[name];
    return Number.isFinite(value) ? Math.min(Math.max(value, min), max) : DEFAULT_APPEARANCE[name];
  };
  return {
    opacity: readNumber('opacity'),
    // The windows belong to the browser's process: no system lets the core put glass behind them.
    blur: false,
    scale: readNumber('scale'),
    clickThrough: given.clickThrough === true,
  };
}
