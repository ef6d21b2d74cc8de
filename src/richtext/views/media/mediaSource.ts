import { useEffect, useReducer, useState } from 'react';
import { mediaKind } from '../../../../common/markdown/storedFiles';
import { findResolvedImage, resolveImage } from '../../../markdown/preview/storedFiles/showImage';
import { isAttachment } from '../../../markdown/preview/storedFiles/storedFileKind';
import { onSynced } from '../../../store/onSynced';

export type MediaKind = 'audio' | 'attachment' | 'picture';

/** Every file stands in a note as an image. Its path tells what it is. */
export function kindOfSource(src: string): MediaKind {
  const kind = mediaKind(src);
  if (kind === 'audio') return kind;
  return isAttachment(src) && kind !== 'image' ? 'attachment' : 'picture';
}

/** The address of a recording or picture. Nothing while a stored picture is still looked for. */
export function useMediaAddress(src: string, kind: MediaKind): string | undefined {
  const [found, setFound] = useState<{ readonly src: string; readonly address: string | null }>();
  const known = knownAddress(src, kind);
  const mustLook = !known && kind === 'picture';
  useEffect(() => {
    if (!mustLook) return;
    let isWanted = true;
    const look = () => {
      resolveImage(src).then(
        (address) => isWanted && setFound({ src, address }),
        (error) => console.error('[WYSIWYGEditor] 加载图片失败:', error),
      );
    };
    look();
    // It can arrive later than its note. Once it is there, its address is known.
    const stopWaiting = onSynced(look);
    return () => {
      isWanted = false;
      stopWaiting();
    };
  }, [src, mustLook]);
  return known ?? (found?.src === src ? (found.address ?? undefined) : undefined);
}

/**
 * For the element of a picture whose address is known before its file is there: with another key the browser loads it again.
 * Others are left alone, since a dead link would be tried for good.
 */
export function useLateFile(src: string) {
  const [isMissing, setIsMissing] = useState(false);
  const [passes, countPass] = useReducer((count: number) => count + 1, 0);
  useEffect(() => (isMissing ? onSynced(countPass) : undefined), [isMissing]);
  const handlers = {
    onError: () => setIsMissing(isAttachment(src)),
    onLoad: () => setIsMissing(false),
  };
  return [passes, handlers] as const;
}

function knownAddress(src: string, kind: MediaKind): string | undefined {
  if (/^(?:data:|(?:https?|app):\/\/)/i.test(src)) return src;
  return kind === 'audio' ? `app://${src.replace(/^\.?\/+/, '')}` : findResolvedImage(src);
}
