import { createRoot } from 'react-dom/client';
import { setLanguage } from './i18n/translate';
import { StandaloneApp } from './standalone/StandaloneApp';
import { installFonts } from './theme/fonts';

setLanguage();
installFonts();

const root = document.getElementById('root');
if (root) createRoot(root).render(<StandaloneApp />);
