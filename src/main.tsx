import createCache from '@emotion/cache';
import { CacheProvider } from '@emotion/react';
import { createRoot } from 'react-dom/client';
import { setLanguage } from './i18n/translate';
import { publishHostApi } from './plugins/host/hostApi';
import { App } from './shell/App';
import { installFonts } from './theme/fonts';
import { enterTextBeside } from './ui/menus/enterTextBeside';
import { refuseFiles } from './ui/notify/refuseFiles';
import { refuseFolders } from './ui/notify/refuseFolders';
import { dressCopies } from './utils/dom/dressCopies';
import { guardDoubleClicks } from './utils/dom/guardDoubleClicks';
import { keepDraggedWords } from './utils/dom/keepDraggedWords';
import { keepKeyboard } from './utils/dom/keepKeyboard';

// The list of notes follows right after the first picture: its module arrives while that is drawn.
void import('./shell/sidebar/SecondarySidebar');

setLanguage();
installFonts();
refuseFolders();
refuseFiles();
keepKeyboard();
keepDraggedWords();
guardDoubleClicks();
dressCopies();
enterTextBeside();
publishHostApi();
void import('./store/main/keepPageWords').then(({ keepPageWords }) => keepPageWords());

// At the start of the head: style sheets that plugins add come later, and win.
const styles = createCache({ key: 'zezar-app', prepend: true });

const root = document.getElementById('root');
if (root) {
  createRoot(root).render(
    <CacheProvider value={styles}>
      <App />
    </CacheProvider>,
  );
}
