/*
 * Wraps the Material UI select so that callers deal in whole option objects instead of strings.
 * The value is looked up among the options both for display and on a change, and the option found
 * is handed to onChoose with its own type, including any extra fields the caller put on it.
 */
import MenuItem from '@mui/material/MenuItem';
import TextField from '@mui/material/TextField';
import { Caption, CardTitle } from '../shared/texts';

interface Choice<Key> {
  readonly value: Key;
  readonly label: string;
  /** A second line in the open list. */
  readonly description?: string;
}

interface ChoiceFieldProps<Option extends Choice<string>> {
  readonly label: string;
  readonly help?: string;
  readonly options: readonly Option[];
  readonly value: string;
  readonly onChoose: (option: Option) => void;
}

/** A drop-down among the fields of a form. It is empty while no option has the value. */
export function ChoiceField<Option extends Choice<string>>(props: ChoiceFieldProps<Option>) {
  // An unknown value is shown as empty, since the select accepts only values it has an item for.
  // The label is kept shrunk so that it does not drop into the empty field. renderValue prints
  // just the label, or the closed field would repeat the description too.
  const { label, help, options, value, onChoose } = props;
  const find = (key: string) => options.find((option) => option.value === key);
  const chosen = find(value);
  return (
    <TextField
      select
      size="small"
      fullWidth
      label={label}
      helperText={help}
      value={chosen ? value : ''}
      onChange={(event) => {
        // The event carries only the key, so the option is looked up again before it is passed on.
        const option = find(event.target.value);
        if (option) onChoose(option);
      }}
      slotProps={{ inputLabel: { shrink: true }, select: { renderValue: () => chosen?.label } }}
    >
      {options.map((option) => (
        <MenuItem key={option.value} value={option.value} sx={{ whiteSpace: 'normal' }}>
          {option.description ? (
            <div>
              <CardTitle>{option.label}</CardTitle>
              <Caption>{option.description}</Caption>
            </div>
          ) : (
            option.label
          )}
        </MenuItem>
      ))}
    </TextField>
  );
}
