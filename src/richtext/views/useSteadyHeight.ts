import { useCallback } from 'react';
import { findDrawnSize, keepDrawnSize } from '../../utils/dom/drawnSizes';

/** By then the content of an embed is there, also on a slow computer. */
const CONTENT_MS = 3000;

/** For an embed whose content comes late. Until then it is as high as it was last: the text below needn't move. */
export function useSteadyHeight(name: string) {
  return useCallback(
    (embed: HTMLElement | null) => {
      if (!embed) return;
      embed.style.minHeight = `${findDrawnSize(name)?.[1] ?? 0}px`;
      const timer = setTimeout(() => embed.style.removeProperty('min-height'), CONTENT_MS);
      const sizes = new ResizeObserver(([entry]) => {
        const box = entry?.borderBoxSize[0];
        if (box?.blockSize) keepDrawnSize(name, [box.inlineSize, box.blockSize]);
      });
      sizes.observe(embed);
      return () => {
        clearTimeout(timer);
        sizes.disconnect();
      };
    },
    [name],
  );
}
