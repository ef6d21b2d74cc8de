import { toPageAddress } from '../../../../common/addresses';
import { getImageResolver } from '../../../api/images/ImageResolver';
import { toAppAssetUrl } from '../../../utils/links/linkTargets';
import { isAttachment } from './storedFileKind';

const MISSING = '❌ 图片加载失败';

/** Gives an image the address under which the browser can load it, or marks it as missing. */
export async function showImage(image: HTMLImageElement): Promise<void> {
  const source = image.dataset.originalSrc ?? '';
  try {
    const address = findResolvedImage(source) ?? (await resolveImage(source));
    if (!address) return markMissing(image);
    image.onerror = () => markMissing(image);
    image.src = toPageAddress(address);
  } catch (error) {
    console.error('[MarkdownPreview] 加载图片失败:', error);
    markMissing(image);
  }
}

/** Its file may have arrived since. */
export function isMissing(image: HTMLImageElement): boolean {
  return image.alt === MISSING || getImageResolver().isPlaceholderImage(image.src);
}

/** The address that `resolveImage` would answer, where it is known already. */
export function findResolvedImage(source: string): string | undefined {
  return isAttachment(source) ? toAppAssetUrl(source) : getImageResolver().findResolved(source);
}

export async function resolveImage(source: string): Promise<string | null> {
  // Attached pictures lie outside the folders that the resolver knows.
  return isAttachment(source) ? toAppAssetUrl(source) : getImageResolver().resolve(source);
}

function markMissing(image: HTMLImageElement): void {
  if (image.alt === MISSING) return;
  const { alt, style } = image;
  const { cssText } = style;
  const unmark = () => {
    image.alt = alt;
    style.cssText = cssText;
  };
  image.addEventListener('load', unmark, { once: true });
  image.alt = MISSING;
  Object.assign(image.style, {
    display: 'inline-block',
    width: 'auto',
    height: 'auto',
    padding: '4px',
    border: '1px solid #f44336',
  });
}
