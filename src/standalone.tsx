import { createRoot } from 'react-dom/client';
import { setLanguage } from './i18n/translate';
import { StandaloneApp } from './standalone/StandaloneApp';
import { installFonts } from './theme/fonts';
import { refuseFolders } from './ui/notify/refuseFolders';
import { guardDoubleClicks } from './utils/dom/guardDoubleClicks';

setLanguage();
installFonts();
refuseFolders();
guardDoubleClicks();

const root = document.getElementById('root');
if (root) createRoot(root).render(<StandaloneApp />);
