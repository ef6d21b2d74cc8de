/*
 * Shows one side of a conflict as text, with the time of its last change. A string appears as it
 * is, unless it is a stored whiteboard, which is reduced to its number of elements and their
 * texts. An object appears as indented JSON.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Typography from '@mui/material/Typography';
import { format, isValid } from 'date-fns';
import { shapeTexts } from '../../../common/shapeTexts';
import { ClockIcon } from '../../icons/controlIcons';
import { CODE_FONT } from '../../theme/codeFont';

export interface ConflictVersionProps {
  readonly label: string;
  readonly content: object | string | null;
  readonly time: number;
}

/** What one side of a conflict holds. */
export function ConflictVersion({ label, content, time }: ConflictVersionProps) {
  // Holds for null and for an empty string alike.
  if (!content) {
    return (
      <Typography color="textSecondary" align="center" sx={{ paddingY: '32px' }}>
        无内容
      </Typography>
    );
  }
  // The text box can take the focus, so that content higher than its limit can be scrolled with
  // the keyboard.
  return (
    <div>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px', marginBottom: '8px' }}>
        <Typography component="h3" variant="subtitle2" color="textSecondary">
          {label}
        </Typography>
        <Chip size="small" variant="outlined" icon={<ClockIcon />} label={formatChangeTime(time)} />
      </Box>
      <Box role="region" aria-label={label} tabIndex={0} sx={contentSx}>
        {asText(content)}
      </Box>
    </div>
  );
}

/**
 * A time of 0 counts as unknown. The validity check has to come first, as `format` throws a
 * RangeError for a date out of range.
 */
export function formatChangeTime(time: number): string {
  // The time of the other side comes from the server, and may be anything.
  return time && isValid(time) ? format(time, 'yyyy/MM/dd HH:mm:ss') : '未知';
}

function asText(content: object | string): string {
  if (typeof content === 'string') return wordsOfBoard(content) ?? content;
  try {
    return JSON.stringify(content, null, 2);
  } catch {
    // `JSON.stringify` throws on circular references, for example.
    return String(content);
  }
}

/** Nobody can tell two boards apart by how they are stored. */
function wordsOfBoard(content: string): string | undefined {
  // A cheap look at the start spares ordinary text the parsing. Text that passes but isn't valid
  // JSON, or has no array of `elements`, also gives undefined, and `asText` then shows it
  // unchanged.
  if (!content.startsWith('{"')) return undefined;
  try {
    const { elements } = JSON.parse(content);
    return Array.isArray(elements) ? `画布（${elements.length} 个元素）\n${shapeTexts(elements)}` : undefined;
  } catch {
    return undefined;
  }
}

const contentSx = {
  maxHeight: '300px',
  overflow: 'auto',
  padding: '12px 16px',
  border: 1,
  borderColor: 'divider',
  borderRadius: '8px',
  backgroundColor: 'background.default',
  fontFamily: CODE_FONT,
  fontSize: '0.875rem',
  whiteSpace: 'pre-wrap',
  overflowWrap: 'anywhere',
  userSelect: 'text',
} as const;
