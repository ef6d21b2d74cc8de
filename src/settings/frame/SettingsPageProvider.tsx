import { type ReactNode, useEffect, useState } from 'react';
import { useError } from '../../ui/notify/useError';
import { SettingsPageContext } from '../shared/useSettingsPage';
import { SettingsNotice } from './SettingsNotice';
import { SettingsPageModel } from './SettingsPageModel';

/** Gives the tabs their values, their way to save and their notice, for as long as it stands. */
export function SettingsPageProvider({ children }: { readonly children: ReactNode }) {
  const { showError } = useError();
  const [page] = useState(() => new SettingsPageModel(showError));
  useEffect(() => page.start(), [page]);
  return (
    <SettingsPageContext value={page}>
      {children}
      <SettingsNotice />
    </SettingsPageContext>
  );
}
