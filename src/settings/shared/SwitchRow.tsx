import Switch from '@mui/material/Switch';
import { SettingRow, type SettingRowProps } from './SettingRow';

interface SwitchRowProps extends Omit<SettingRowProps, 'primary' | 'action'> {
  readonly primary: string;
  readonly checked: boolean;
  readonly onChange: (isOn: boolean) => void;
  /** The switch's accessible name, where it isn't the row's. */
  readonly label?: string;
}

/** A row with a switch. What this computer can't do shows as off, whatever is stored. */
export function SwitchRow({ checked, onChange, label, ...row }: SwitchRowProps) {
  return (
    <SettingRow
      {...row}
      action={
        <Switch
          checked={checked && !row.unsupported}
          disabled={row.disabled || row.unsupported}
          onChange={(_event, isOn) => onChange(isOn)}
          slotProps={{ input: { role: 'switch', 'aria-label': label ?? row.primary } }}
        />
      }
    />
  );
}
