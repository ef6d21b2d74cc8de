import { vi } from 'vitest';
import { useStore } from '../store/useStore';
import { subscribeNotify } from '../ui/notify/notify';
import { useWindowStore } from './layout/useWindowStore';

/** For tests of the main window: its stores as they are at the start, in a wide window. */
export function resetWindow(): { readonly setWidth: (width: number) => void } {
  localStorage.clear();
  useStore.setState(useStore.getInitialState(), true);
  useWindowStore.setState(useWindowStore.getInitialState(), true);

  let windowWidth = 1280;
  const listeners = new Set<() => void>();
  vi.stubGlobal('matchMedia', (query: string) => ({
    get matches() {
      const widest = /max-width: ([\d.]+)px/.exec(query)?.[1];
      return widest !== undefined && windowWidth <= Number(widest);
    },
    addEventListener: (_type: string, hear: () => void) => listeners.add(hear),
    removeEventListener: (_type: string, hear: () => void) => listeners.delete(hear),
  }));
  return {
    setWidth: (width) => {
      windowWidth = width;
      for (const hear of listeners) hear();
    },
  };
}

/** The texts of the notices that are shown from now on, with their actions. */
export function collectToasts() {
  const toasts: { readonly text: string; readonly press?: () => void }[] = [];
  subscribeNotify((event) => {
    if (event.type === 'toast') toasts.push({ text: event.message, press: event.action?.onClick });
  });
  return toasts;
}
