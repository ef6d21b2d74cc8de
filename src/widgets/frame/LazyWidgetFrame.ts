import { lazily } from '../../utils/lazily';

/** For hosts that seldom show a widget. */
export const LazyWidgetFrame = lazily(() => import('./WidgetFrame'), 'WidgetFrame');
