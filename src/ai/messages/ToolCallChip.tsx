/*
 * Shows a tool call as a small outlined chip with the tool's icon, or the sparkle if there is none
 * for its name.
 */
import Chip, { type ChipProps } from '@mui/material/Chip';
import type { ToolMarker } from '../../../common/types/ai/conversation';
import { ZezarSparkleIcon } from '../../icons/appIcons';
import { toolIconFor } from '../motion/toolIcons';
import { formatToolCallLabel } from './toolCallLabels';

/**
 * The caller's props are spread first: a color or a Tooltip's handlers get through, but size,
 * icon, label and style are set here.
 */
export function ToolCallChip({ call, ...chip }: { readonly call: ToolMarker } & ChipProps) {
  return (
    <Chip
      {...chip}
      size="small"
      variant="outlined"
      icon={toolIconFor(call.name) ?? <ZezarSparkleIcon />}
      label={formatToolCallLabel(call)}
      sx={chipSx}
    />
  );
}

const chipSx = {
  fontSize: '12px',
  borderColor: 'divider',
  '& .MuiChip-icon': { marginLeft: '6px', fontSize: '14px' },
} as const;
