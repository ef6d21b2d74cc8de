/*
 * Starts a stand-alone window: the language and fonts come first, then the page-wide helpers, and
 * the app is rendered last, so its first render comes after all these calls.
 */
import { createRoot } from 'react-dom/client';
import { setLanguage } from './i18n/translate';
import { StandaloneApp } from './standalone/StandaloneApp';
import { installFonts } from './theme/fonts';
import { enterTextBeside } from './ui/menus/enterTextBeside';
import { refuseFiles } from './ui/notify/refuseFiles';
import { refuseFolders } from './ui/notify/refuseFolders';
import { dressCopies } from './utils/dom/dressCopies';
import { guardDoubleClicks } from './utils/dom/guardDoubleClicks';
import { keepDraggedWords } from './utils/dom/keepDraggedWords';
import { keepKeyboard } from './utils/dom/keepKeyboard';

setLanguage();
installFonts();
refuseFolders();
refuseFiles();
keepKeyboard();
keepDraggedWords();
guardDoubleClicks();
dressCopies();
enterTextBeside();

const root = document.getElementById('root');
// Without a root element nothing is rendered, though the calls above have already run.
if (root) createRoot(root).render(<StandaloneApp />);
