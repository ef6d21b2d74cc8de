import TextField from '@mui/material/TextField';
import type { ReactNode } from 'react';

interface ConfigFieldProps {
  readonly label: string;
  readonly value: string;
  readonly placeholder?: string;
  readonly help?: ReactNode;
  readonly masked?: boolean;
  readonly autoFocus?: boolean;
  readonly onChange: (text: string) => void;
  readonly onLeave?: () => void;
}

/** A key, an address or a name in the form of a service. */
export function ConfigField({ help, masked, onChange, onLeave, ...field }: ConfigFieldProps) {
  return (
    <TextField
      {...field}
      size="small"
      fullWidth
      type={masked ? 'password' : 'text'}
      autoComplete="off"
      helperText={help}
      onChange={(event) => onChange(event.target.value)}
      onBlur={() => onLeave?.()}
      slotProps={{ inputLabel: { shrink: true }, htmlInput: { spellCheck: false } }}
      // Its words are as large as those of a drop-down beside it.
      sx={{ '& input': { height: '23px', fontSize: '0.9rem' } }}
    />
  );
}
