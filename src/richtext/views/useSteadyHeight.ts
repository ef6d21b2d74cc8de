import { useCallback } from 'react';
import { findDrawnSize, keepDrawnSize } from '../../utils/dom/drawnSizes';

/** By then the content of an embed that is in sight is there, also on a slow computer. Elsewhere the browser doesn't draw it. */
const CONTENT_MS = 10_000;

/** For an embed whose content comes late. Until then it is as high as it was last: the text below needn't move. */
export function useSteadyHeight(name: string) {
  return useCallback(
    (embed: HTMLElement | null) => {
      if (!embed) return;
      embed.style.minHeight = `${findDrawnSize(name)?.[1] ?? 0}px`;
      const release = () => embed.style.removeProperty('min-height');
      let timer: ReturnType<typeof setTimeout> | undefined;
      const sight = new IntersectionObserver((entries) => {
        if (entries.some(({ isIntersecting }) => isIntersecting)) timer ??= setTimeout(release, CONTENT_MS);
      });
      sight.observe(embed);
      // What the user does there may make it smaller.
      embed.addEventListener('pointerdown', release, { once: true });
      const sizes = new ResizeObserver(([entry]) => {
        const box = entry?.borderBoxSize[0];
        if (box?.blockSize) keepDrawnSize(name, [box.inlineSize, box.blockSize]);
      });
      sizes.observe(embed);
      return () => {
        clearTimeout(timer);
        sight.disconnect();
        sizes.disconnect();
      };
    },
    [name],
  );
}
