import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { onSynced } from '../../../store/onSynced';
import { useOnLeaving } from '../../../store/saving/useOnLeaving';
import { useSettingsPage } from '../useSettingsPage';
import { type ConfigSource, openConfigForm } from './ConfigForm';

/** Loads a service's configuration when its tab opens, and sends what is still being typed when the tab goes. */
export function useConfigForm<Config extends object>(source: ConfigSource<Config>) {
  const { showSnackbar } = useSettingsPage();
  const [form] = useState(() => openConfigForm(source, showSnackbar));
  useEffect(() => {
    void form.load();
    return onSynced(() => void form.load());
  }, [form]);
  useOnLeaving(form.saveTyped);
  const config = useStore(form.state, (state) => state.config);
  return { form, config };
}
