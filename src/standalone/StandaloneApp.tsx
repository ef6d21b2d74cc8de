import { useEffect } from 'react';
import { useColorMode } from '../theme/useColorMode';
import { FocusPage } from './FocusPage';
import { ItemPage } from './ItemPage';
import { ReminderPage } from './ReminderPage';
import './standalone.css';

/** A secondary window: its address tells what it shows. */
export function StandaloneApp() {
  useColorMode();
  useEffect(() => {
    appBridge.window.windowReady().catch(console.error);
  }, []);

  const query = new URLSearchParams(location.search);
  const kind = query.get('type');
  if (kind === 'focus') return <FocusPage />;
  if (kind === 'reminder') return <ReminderPage />;
  return <ItemPage kind={kind} query={query} />;
}
