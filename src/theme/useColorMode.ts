import { useEffect, useState } from 'react';

export type ColorMode = 'light' | 'dark';

const prefersDark = matchMedia('(prefers-color-scheme: dark)');

/** The colour mode in force: what the user chose, or the system's when nothing is chosen. */
export function useColorMode(): ColorMode {
  const [choice, setChoice] = useState<unknown>('system');
  const [isSystemDark, setSystemDark] = useState(prefersDark.matches);

  useEffect(() => {
    appBridge.settings.getThemeSettings().then(
      (answer) => setChoice(answer.success ? (answer.data?.theme ?? 'system') : 'system'),
      () => {}, // the system's mode serves until settings can be read
    );
    const follow = () => setSystemDark(prefersDark.matches);
    prefersDark.addEventListener('change', follow);
    return () => prefersDark.removeEventListener('change', follow);
  }, []);

  const mode = choice === 'dark' || (choice === 'system' && isSystemDark) ? 'dark' : 'light';
  useEffect(() => {
    document.documentElement.dataset.theme = mode;
  }, [mode]);
  return mode;
}
