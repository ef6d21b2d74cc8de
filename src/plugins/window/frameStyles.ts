import createCache, { type EmotionCache } from '@emotion/cache';
import { CacheProvider } from '@emotion/react';

const caches = new WeakMap<Document, EmotionCache>();

/** The kit writes its styles into the main page, where a frame doesn't see them, unless it is given this. */
export function findStyleCache(document: Document): EmotionCache | null {
  try {
    const cache =
      caches.get(document) ?? createCache({ key: 'zezar-plugin', container: document.head, prepend: true });
    caches.set(document, cache);
    return cache;
  } catch (error) {
    console.warn('[UI Bridge] 无法创建样式缓存:', error);
    return null;
  }
}

export function frameStyleGlobals(styleCache: EmotionCache | null) {
  return { styleCache, CacheProvider: styleCache && CacheProvider };
}
