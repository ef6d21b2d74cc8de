/*
 * Draws command icons as strokes rather than filled shapes, so nothing here is cut out by overlap.
 * Each icon passes one path for its telling part and often a second, fainter one for context.
 * Several share a frame, which can take either role: it is the strong part of the envelope and the
 * faint background of the code block.
 */
import { createAppIcon } from './createAppIcon';

/** An icon of lines, which stay light beside the text that is written: `main` at full strength, `soft` at half. */
function drawn(displayName: string, main: string, soft = '', width = 1.8) {
  // The faint path comes first so that the strong one covers it where they cross. An empty string
  // for it is falsy and renders no path.
  return createAppIcon(
    displayName,
    <g fill="none" stroke="currentColor" strokeWidth={width} strokeLinecap="round" strokeLinejoin="round">
      {soft && <path d={soft} opacity={0.5} />}
      <path d={main} />
    </g>,
  );
}

/**
 * A rounded rectangle from 3.5 to 20.5 across and 4.5 to 19.5 down. Lines that divide it, as in
 * the table and split icons, end on these numbers, so a change of size must be carried over to
 * them.
 */
const FRAME =
  'M6.5 4.5H17.5A3 3 0 0 1 20.5 7.5V16.5A3 3 0 0 1 17.5 19.5H6.5A3 3 0 0 1 3.5 16.5V7.5A3 3 0 0 1 6.5 4.5Z';

/**
 * The empty third argument holds the place of the faint path so that the width can follow; 2.4
 * instead of 1.8 makes the letter heavy.
 */
export const BoldIcon = drawn(
  'BoldIcon',
  'M7.5 5H12.4A3.4 3.4 0 0 1 12.4 11.8H7.5ZM7.5 11.8H13.4A3.6 3.6 0 0 1 13.4 19H7.5Z',
  '',
  2.4,
);
export const TranscribeIcon = drawn(
  'TranscribeIcon',
  'M13.5 7H20.5M13.5 12H20.5M13.5 17H18',
  'M3.5 10V14M6.5 6.5V17.5M9.5 9V15',
);
export const ItalicIcon = drawn('ItalicIcon', 'M10.4 5H17M7 19H13.6M13.9 5L10.1 19');
/**
 * The bar is the strong part and the letter the faint one; both pass through the centre at (12,
 * 12).
 */
export const StrikeIcon = drawn(
  'StrikeIcon',
  'M4 12H20',
  'M16.6 7.9C16 6 14.4 5 12 5C9.4 5 7.5 6.3 7.5 8.4C7.5 10.4 9 11.3 12 12C15 12.7 16.6 13.6 16.6 15.6C16.6 17.7 14.7 19 12.1 19C9.6 19 7.9 18 7.3 16.1',
);
export const InlineCodeIcon = drawn('InlineCodeIcon', 'M8.6 6.8L3.4 12L8.6 17.2M15.4 6.8L20.6 12L15.4 17.2');
export const HighlightIcon = drawn('HighlightIcon', 'M14.8 3.8L19.2 8.2L11.4 16H7V11.6Z', 'M4 20.2H20');
/**
 * The digits are about 4.4 units high, so a thinner line of 1.5 keeps their bends from running
 * together.
 */
export const OrderedListIcon = drawn(
  'OrderedListIcon',
  'M3.8 4.6L5.2 3.8V8.2M3.7 10.9C4 9.6 6.3 9.7 6.3 11.2C6.3 12.3 3.8 13 3.8 14.2H6.5M3.9 16H6.3L5 17.6C6.9 17.6 6.8 20.2 5 20.2C4.4 20.2 3.9 20 3.7 19.5',
  'M10.5 6H20.5M10.5 12H20.5M10.5 18H20.5',
  1.5,
);
export const QuoteIcon = drawn('QuoteIcon', 'M4.5 5V19', 'M9.5 6.5H20M9.5 12H20M9.5 17.5H15.5');
/**
 * The faint block is the strong one moved down by 10.
 */
export const BlockSelectIcon = drawn(
  'BlockSelectIcon',
  'M6 4H18A2 2 0 0 1 20 6V8A2 2 0 0 1 18 10H6A2 2 0 0 1 4 8V6A2 2 0 0 1 6 4Z',
  'M6 14H18A2 2 0 0 1 20 16V18A2 2 0 0 1 18 20H6A2 2 0 0 1 4 18V16A2 2 0 0 1 6 14Z',
);
export const LinkIcon = drawn(
  'LinkIcon',
  'M10 7.5H7.5A4.5 4.5 0 0 0 7.5 16.5H10M14 7.5H16.5A4.5 4.5 0 0 1 16.5 16.5H14M8.8 12H15.2',
);
export const InlineMathIcon = drawn(
  'InlineMathIcon',
  'M3.4 13H5.8L8.6 19L11.8 5H20.6',
  'M14 10.6L19 17M19 10.6L14 17',
);
export const BlockMathIcon = drawn('BlockMathIcon', 'M17.5 8V5H6.5L12.5 12L6.5 19H17.5V16');
/**
 * The header line at 9.5 belongs to the strong path. The column line starts there rather than at
 * the top of the frame, so the header stays undivided.
 */
export const TableIcon = drawn('TableIcon', `${FRAME}M3.5 9.5H20.5`, 'M3.5 14.5H20.5M12 9.5V19.5');
export const DividerIcon = drawn('DividerIcon', 'M3.5 12H20.5', 'M7 6.5H17M7 17.5H17');
export const TodoReferenceIcon = drawn(
  'TodoReferenceIcon',
  'M8.4 11.6L11.6 14.8L20 5.6',
  'M19.5 12.5V16.5A3 3 0 0 1 16.5 19.5H7.5A3 3 0 0 1 4.5 16.5V7.5A3 3 0 0 1 7.5 4.5H14',
);
/**
 * The bracket pairs mirror each other around x 12: 3.4 with 20.6 outside, 7.8 with 16.2 inside.
 */
export const WikiLinkIcon = drawn(
  'WikiLinkIcon',
  'M6 5H3.4V19H6M18 5H20.6V19H18',
  'M10.2 5H7.8V19H10.2M13.8 5H16.2V19H13.8',
);
export const ColorTextIcon = drawn('ColorTextIcon', 'M6.8 15.5L12 3.8L17.2 15.5M8.6 11.6H15.4', 'M5 20H19');
/**
 * The dot is a line from 15.8 to 15.9 that the round ends widen to the stroke width.
 */
export const CalloutIcon = drawn('CalloutIcon', 'M12 8.2V12.6M12 15.8V15.9', FRAME);
export const ClearFormatIcon = drawn(
  'ClearFormatIcon',
  'M15.2 14.6L20 19.4M20 14.6L15.2 19.4',
  'M5 8V5H18V8M11.9 5L9.4 19M7 19H11.6',
);
export const RewriteIcon = drawn(
  'RewriteIcon',
  'M4.5 19.5L5.6 15L16 4.6L19.4 8L9 18.4Z',
  'M13.2 7.4L16.6 10.8',
);
export const SummarizeIcon = drawn('SummarizeIcon', 'M4 6H20M4 12H20M4 18H11');
export const TranslateIcon = drawn(
  'TranslateIcon',
  'M12 3.5A8.5 8.5 0 0 1 12 20.5A8.5 8.5 0 0 1 12 3.5Z',
  'M3.5 12H20.5M12 3.5C8.2 8 8.2 16 12 20.5C15.8 16 15.8 8 12 3.5',
);
export const MeetingTodosIcon = drawn(
  'MeetingTodosIcon',
  'M3.6 7L5.6 9L9 5.2M3.6 16.4L5.6 18.4L9 14.6',
  'M12.5 7.2H20.5M12.5 16.6H20.5',
);
export const EmailIcon = drawn('EmailIcon', FRAME, 'M4.4 7L12 13L19.6 7');
export const ChatIcon = drawn(
  'ChatIcon',
  'M7 4.5H17A3.5 3.5 0 0 1 20.5 8V13A3.5 3.5 0 0 1 17 16.5H11L6.5 20V16.5A3.2 3.2 0 0 1 3.5 13V8A3.5 3.5 0 0 1 7 4.5Z',
  'M8 9H16M8 12.2H13',
);

export const CodeBlockIcon = drawn('CodeBlockIcon', 'M9.6 9L6.8 12L9.6 15M14.4 9L17.2 12L14.4 15', FRAME);
export const PictureIcon = drawn(
  'PictureIcon',
  'M4.2 17.6L9.4 12.4L13 16L15.6 13.4L19.8 17.6M15.4 8.8V8.9',
  FRAME,
);
export const OverflowIcon = drawn('OverflowIcon', 'M6.5 7L11.5 12L6.5 17M13 7L18 12L13 17');
export const PreviewIcon = drawn(
  'PreviewIcon',
  'M2.8 12C5 7.8 8.2 5.8 12 5.8C15.8 5.8 19 7.8 21.2 12C19 16.2 15.8 18.2 12 18.2C8.2 18.2 5 16.2 2.8 12Z',
  'M12 9.4A2.6 2.6 0 0 1 12 14.6A2.6 2.6 0 0 1 12 9.4Z',
);
export const SplitIcon = drawn('SplitIcon', FRAME, 'M12 4.5V19.5');
/**
 * Each V returns to its own start, so the lines have no length. Round line ends still paint them,
 * as six dots 3 units across; with butt ends they would vanish.
 */
export const GripIcon = drawn('GripIcon', 'M9 6V6M15 6V6M9 12V12M15 12V12M9 18V18M15 18V18', '', 3);
