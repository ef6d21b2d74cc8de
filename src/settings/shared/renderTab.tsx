import { act } from '@testing-library/react';
import type { ReactElement } from 'react';
import { setLanguage } from '../../i18n/translate';
import { renderInPage } from '../../theme/renderInPage';
import { ErrorProvider } from '../../ui/notify/ErrorProvider';
import { SettingsPageProvider } from '../frame/SettingsPageProvider';

/** For tests: a tab in Chinese, with what the page puts around it, once the core's first answers are in. */
export function renderTab(tab: ReactElement) {
  setLanguage('zh-CN');
  return act(async () =>
    renderInPage(
      <ErrorProvider>
        <SettingsPageProvider>{tab}</SettingsPageProvider>
      </ErrorProvider>,
    ),
  );
}

/** What the page itself asks of the core. */
export const PAGE_ANSWERS = {
  'setting:get-all': () => ({ success: true, data: {} }) as const,
};
