import Button from '@mui/material/Button';
import Tooltip from '@mui/material/Tooltip';
import { PlusIcon } from '../../icons/controlIcons';
import { onFirstClick } from '../../utils/dom/onFirstClick';

interface CreateButtonProps {
  readonly label: string;
  readonly onClick: () => void;
}

/** Makes a new item of the kind that the view shows. */
export function CreateButton({ label, onClick }: CreateButtonProps) {
  return (
    <Tooltip title={label}>
      <Button variant="contained" startIcon={<PlusIcon />} onClick={onFirstClick(onClick)}>
        {label}
      </Button>
    </Tooltip>
  );
}
