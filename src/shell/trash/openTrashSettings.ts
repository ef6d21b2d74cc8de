import { useStore } from '../../store/useStore';

/** The section of the settings that holds the retention period. */
const DATA_MANAGEMENT = 8;

export function openTrashSettings(): void {
  const { setSettingsTabValue, setCurrentView } = useStore.getState();
  setSettingsTabValue(DATA_MANAGEMENT);
  setCurrentView('settings');
}
