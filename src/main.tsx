import { createRoot } from 'react-dom/client';
import { isChinese } from './i18n/texts';
import { App } from './shell/App';

document.documentElement.lang = isChinese ? 'zh-CN' : 'en-US';

const root = document.getElementById('root');
if (root) createRoot(root).render(<App />);
