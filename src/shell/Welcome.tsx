import { useEffect, useState } from 'react';
import logo from '../../build/logo.svg';
import { texts } from '../i18n/texts';
import { useColorMode } from '../theme/useColorMode';

const PLATFORMS: Readonly<Record<string, string>> = { win32: 'Windows', darwin: 'macOS', linux: 'Linux' };

/** What the program is and where it runs. */
export function Welcome() {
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
      <p>{texts.tagline}</p>
      <dl>
        <dt>{texts.version}</dt>
        <dd data-testid="version">{version}</dd>
        <dt>{texts.platform}</dt>
        <dd data-testid="platform">{PLATFORMS[platform] ?? platform}</dd>
        <dt>{texts.colorMode}</dt>
        <dd data-testid="color-mode">{texts[colorMode]}</dd>
      </dl>
    </main>
  );
}
