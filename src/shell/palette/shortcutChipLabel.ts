import { isMac } from '../../store/main/isMac';

/** A key combination as people know it on their system: ⌘⇧N or Ctrl + Shift + N. */
export function shortcutChipLabel(accelerator: string, onMac = isMac): string {
  const named = accelerator.replaceAll('CmdOrCtrl', onMac ? '⌘' : 'Ctrl').replace(/Command|Cmd/g, '⌘');
  return onMac
    ? named.replaceAll('Alt', '⌥').replaceAll('Shift', '⇧').replaceAll('Meta', '⌘').replaceAll('+', '')
    : named.replaceAll('Meta', 'Win').replaceAll('+', ' + ');
}
