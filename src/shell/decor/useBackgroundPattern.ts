/*
 * Writes the style sheet for the current settings and mode into a style element in the head. When
 * one of them changes, the cleanup removes the old element before a new one is added, so they
 * don't pile up.
 */
import { useLayoutEffect } from 'react';
import { useStore } from '../../store/useStore';
import type { ColorMode } from '../../theme/useColorMode';
import { buildBackgroundPatternCss } from './buildBackgroundPatternCss';

/** Keeps the chosen texture or wallpaper beneath the page. */
export function useBackgroundPattern(mode: ColorMode): void {
  const pattern = useStore((state) => state.backgroundPattern);
  const primaryColor = useStore((state) => state.primaryColor);
  const strength = useStore((state) => state.patternOpacity);
  const wallpaper = useStore((state) => state.wallpaperPath);

  // A layout effect runs before painting, so the page doesn't flash without its background between
  // the two.
  useLayoutEffect(() => {
    const css = buildBackgroundPatternCss(pattern, primaryColor, strength, wallpaper, mode);
    // The earlier element is already gone by now, so choosing no background needs no further step.
    if (!css) return;
    const style = document.createElement('style');
    style.id = 'zezar-background-pattern';
    style.textContent = css;
    document.head.append(style);
    return () => style.remove();
  }, [pattern, primaryColor, strength, wallpaper, mode]);
}
