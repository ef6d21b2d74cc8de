import { useEffect, useState } from 'react';
import { isRecord } from '../../common/isRecord';
import { findBridge } from '../api/bridge';
import { useStore } from '../store/useStore';

export type ColorMode = 'light' | 'dark';

const EVENT = 'system-theme-changed';
const DARK = '(prefers-color-scheme: dark)';

/** The colour mode in force: what the user chose, or the system's. */
export function useColorMode(): ColorMode {
  const theme = useStore((state) => state.theme);
  const [isSystemDark, setSystemDark] = useState(() => matchMedia(DARK).matches);

  useEffect(() => {
    if (theme !== 'system') return;
    const prefersDark = matchMedia(DARK);
    setSystemDark(prefersDark.matches);
    // The core hears of some systems' changes that the browser misses, and the other way round.
    const hearBrowser = () => setSystemDark(prefersDark.matches);
    prefersDark.addEventListener('change', hearBrowser);
    const legacyIpc = findBridge()?.legacyIpc;
    legacyIpc?.on(EVENT, (_event, change) => {
      if (isRecord(change)) setSystemDark(change.shouldUseDarkColors === true);
    });
    return () => {
      prefersDark.removeEventListener('change', hearBrowser);
      legacyIpc?.removeAllListeners(EVENT);
    };
  }, [theme]);

  return theme === 'dark' || (theme === 'system' && isSystemDark) ? 'dark' : 'light';
}
