/*
 * Shows the logo, a description and three facts: version, platform and color mode. The first two
 * are asked once on mounting through appBridge, and their cells stay empty until the answers come.
 * A failed question is logged, and its cell stays empty.
 */
import { useEffect, useState } from 'react';
import logo from '../../build/logo.svg';
import { texts } from '../i18n/texts';
import { useI18n } from '../i18n/translate';
import { useColorMode } from '../theme/useColorMode';

/**
 * Keyed by the platform id that the bridge answers; an id without an entry is shown as it is.
 */
const PLATFORMS: Readonly<Record<string, string>> = { win32: 'Windows', darwin: 'macOS', linux: 'Linux' };

/** What the program is and where it runs. */
export function Welcome() {
  const { t } = useI18n();
  const colorMode = useColorMode();
  const [version, setVersion] = useState('');
  const [platform, setPlatform] = useState('');

  useEffect(() => {
    appBridge.system.getVersion().then(setVersion, console.error);
    appBridge.system.getPlatform().then(setPlatform, console.error);
  }, []);

  return (
    <main className="welcome">
      <img src={logo} alt="" />
      <h1>Zezar</h1>
      <p>{t('about.description')}</p>
      <dl>
        <dt>{t('about.version')}</dt>
        <dd data-testid="version">{version}</dd>
        <dt>{texts.platform}</dt>
        <dd data-testid="platform">{PLATFORMS[platform] ?? platform}</dd>
        <dt>{t('settings.theme')}</dt>
        <dd data-testid="color-mode">
          {t(colorMode === 'dark' ? 'settings.themeDark' : 'settings.themeLight')}
        </dd>
      </dl>
    </main>
  );
}
