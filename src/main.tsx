import { createRoot } from 'react-dom/client';
import { setLanguage } from './i18n/translate';
import { App } from './shell/App';
import { installFonts } from './theme/fonts';

setLanguage();
installFonts();

const root = document.getElementById('root');
if (root) createRoot(root).render(<App />);
