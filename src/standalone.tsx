import { createRoot } from 'react-dom/client';
import { isChinese } from './i18n/texts';
import { TitleBar } from './shell/TitleBar';

document.documentElement.lang = isChinese ? 'zh-CN' : 'en-US';

// Secondary windows: so far they have a title bar and nothing to show.
const root = document.getElementById('root');
if (root) createRoot(root).render(<TitleBar title="Zezar" />);
