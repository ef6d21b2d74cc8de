/*
 * Wraps the Material UI drop-down so that the caller gets back a value of its own key type. The
 * menu is drawn from the options, and the chosen value is looked up among them again.
 */
import MenuItem from '@mui/material/MenuItem';
import Select from '@mui/material/Select';

interface OptionSelectProps<Key> {
  /**
   * Each value is also the React key of its menu item, so no two may be equal.
   */
  readonly options: readonly { readonly value: Key; readonly label: string }[];
  readonly value: Key;
  readonly onChange: (key: Key) => void;
  /** The accessible name. */
  readonly label: string;
  readonly disabled?: boolean;
}

/** The control of a setting with more choices than fit side by side. */
export function OptionSelect<const Key extends string | number>(props: OptionSelectProps<Key>) {
  const { options, value, onChange, label, disabled } = props;
  const choose = (key: unknown) => {
    // Compares strictly, so "1" doesn't match 1, and a value without an option changes nothing.
    const chosen = options.find((option) => option.value === key);
    if (chosen) onChange(chosen.value);
  };
  return (
    <Select
      size="small"
      value={value}
      disabled={disabled}
      onChange={(event) => choose(event.target.value)}
      inputProps={{ 'aria-label': label }}
      sx={{ minWidth: '160px', fontSize: '14px' }}
    >
      {options.map((option) => (
        <MenuItem key={option.value} value={option.value}>
          {option.label}
        </MenuItem>
      ))}
    </Select>
  );
}
