import { toPageAddress } from '../../../../common/addresses';
import { getImageResolver } from '../../../api/images/ImageResolver';
import { toAppAssetUrl } from '../../../utils/links/linkTargets';
import { isAttachment } from './storedFileKind';

/** Gives an image the address under which the browser can load it, or marks it as missing. */
export async function showImage(image: HTMLImageElement): Promise<void> {
  const source = image.dataset.originalSrc ?? '';
  try {
    const address = findResolvedImage(source) ?? (await resolveImage(source));
    if (!address) return markMissing(image);
    image.addEventListener('error', () => markMissing(image), { once: true });
    image.src = toPageAddress(address);
  } catch (error) {
    console.error('[MarkdownPreview] 加载图片失败:', error);
    markMissing(image);
  }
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
  image.alt = '❌ 图片加载失败';
  Object.assign(image.style, {
    display: 'inline-block',
    width: 'auto',
    height: 'auto',
    padding: '4px',
    border: '1px solid #f44336',
  });
}
