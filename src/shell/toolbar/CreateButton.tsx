import Button from '@mui/material/Button';
import Tooltip from '@mui/material/Tooltip';
import { PlusIcon } from '../../icons/controlIcons';

interface CreateButtonProps {
  readonly label: string;
  readonly onClick: () => void;
}

/** Makes a new item of the kind that the view shows. */
export function CreateButton({ label, onClick }: CreateButtonProps) {
  return (
    <Tooltip title={label}>
      <Button variant="contained" startIcon={<PlusIcon />} onClick={onClick}>
        {label}
      </Button>
    </Tooltip>
  );
}
