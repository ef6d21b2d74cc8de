import { toPageAddress } from '../../../common/addresses';
import { textureBackgroundStyle } from '../../theme/textures';
import type { ColorMode } from '../../theme/useColorMode';
import { clamp } from '../../utils/clamp';

/** The style sheet that lays a texture or the wallpaper beneath the page; empty when there is neither. */
export function buildBackgroundPatternCss(
  pattern: string,
  primaryColor: string,
  strength = 1,
  wallpaperAddress = '',
  mode: ColorMode = 'light',
): string {
  const style =
    pattern === 'custom' && wallpaperAddress
      ? wallpaperStyle(wallpaperAddress, strength)
      : textureBackgroundStyle(pattern, primaryColor, strength, mode);
  const lines = Object.entries(style).map(
    ([name, value]) => `${name.replace(/[A-Z]/g, '-$&').toLowerCase()}: ${value};`,
  );
  if (lines.length === 0) return '';
  return `body::before {
  content: '';
  position: fixed;
  inset: 0;
  ${lines.join('\n  ')}
  pointer-events: none;
  z-index: 0;
}
#root {
  position: relative;
  z-index: 1;
}`;
}

function wallpaperStyle(address: string, strength: number) {
  return {
    backgroundImage: `url(${quote(toPageAddress(address))})`,
    backgroundSize: 'cover',
    backgroundPosition: 'center',
    backgroundRepeat: 'no-repeat',
    opacity: clamp(strength, 0, 1),
  };
}

/** Settings can be imported, so the address may hold anything: nothing in it may end the string. */
function quote(text: string): string {
  return `'${text.replace(/['\\\p{Cc}]/gu, (character) => `\\${character.charCodeAt(0).toString(16)} `)}'`;
}
