import Chip from '@mui/material/Chip';
import { alpha } from '@mui/material/styles';

export function PriorityChip({ label, color }: { readonly label: string; readonly color: string }) {
  return <Chip size="small" label={label} style={{ color, backgroundColor: alpha(color, 0.12) }} />;
}
