import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { useSettingsPage } from '../useSettingsPage';
import { ConfigForm, type ConfigSource } from './ConfigForm';

/** Loads a service's configuration when its tab opens, and sends what is still being typed when the tab goes. */
export function useConfigForm<Config extends object>(source: ConfigSource<Config>) {
  const { showSnackbar } = useSettingsPage();
  const [form] = useState(() => new ConfigForm(source, showSnackbar));
  useEffect(() => {
    void form.load();
    // A field that is taken off the page does not say that it has lost the focus.
    window.addEventListener('pagehide', form.saveTyped);
    return () => {
      window.removeEventListener('pagehide', form.saveTyped);
      form.saveTyped();
    };
  }, [form]);
  const config = useStore(form.state, (state) => state.config);
  return { form, config };
}
