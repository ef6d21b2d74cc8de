/*
 * Draws one step as a line with its state, title and word count, and its text beneath when open.
 * Unless the user has clicked, the status decides whether it is open, so a running step shows its
 * text and folds up when it ends. The text goes through `renderContent` if there is one.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import CircularProgress from '@mui/material/CircularProgress';
import Typography from '@mui/material/Typography';
import { type ReactNode, useState } from 'react';
import type { StepNode } from '../../../common/types/ai/conversation';
import { ChevronDownIcon, ChevronRightIcon, ErrorIcon, SuccessIcon } from '../../icons/controlIcons';
import { stillForm } from '../../ui/styles/stillForm';

interface WritingStepNodeProps {
  readonly node: StepNode;
  readonly renderContent?: (content: string) => ReactNode;
}

/** One step of a long text. It is open while it runs, until the user decides. */
export function WritingStepNode({ node, renderContent }: WritingStepNodeProps) {
  // Undefined until the first click. From then on the user's choice holds, even when the status
  // changes.
  const [choice, setChoice] = useState<boolean>();
  const { title, status, content = '', meta } = node;
  // Text of nothing but white space counts as none. The arrow is then hidden but keeps its room,
  // so the titles stay in line.
  const hasContent = content.trim() !== '';
  const isExpanded = choice ?? status === 'running';
  const Arrow = isExpanded ? ChevronDownIcon : ChevronRightIcon;
  // A missing number becomes NaN, which fails `> 0` and is left out. With 800 of 1000 words the
  // line reads "800/1000 字", without a target "800 字".
  const words = Number(meta?.words);
  const target = Number(meta?.targetWords);

  return (
    <div>
      <ButtonBase
        aria-expanded={hasContent ? isExpanded : undefined}
        onClick={() => setChoice(!isExpanded)}
        sx={[lineSx, { cursor: hasContent ? 'pointer' : 'default' }]}
      >
        <Arrow
          sx={{ fontSize: '16px', color: 'text.secondary', visibility: hasContent ? 'visible' : 'hidden' }}
        />
        <StepMark status={status} />
        <Typography noWrap sx={{ flex: 1, fontSize: '13px' }}>
          {title}
        </Typography>
        {words > 0 && <Typography sx={wordsSx}>{`${words}${target > 0 ? `/${target}` : ''} 字`}</Typography>}
      </ButtonBase>
      {hasContent && isExpanded && (
        <Box sx={[contentSx, !renderContent && { whiteSpace: 'pre-wrap' }]}>
          {renderContent?.(content) ?? content}
        </Box>
      )}
    </div>
  );
}

/**
 * A status that is neither running nor failed gets the success mark.
 */
export function StepMark({ status }: Pick<StepNode, 'status'>) {
  if (status === 'running') return <CircularProgress size={14} sx={spinnerSx} />;
  if (status === 'failed') return <ErrorIcon color="error" sx={{ fontSize: '16px' }} />;
  return <SuccessIcon color="success" sx={{ fontSize: '16px' }} />;
}

/**
 * 14px and a margin of 1px on either side make 16px, the size of the icons, so the title doesn't
 * move when the spinner gives way to one. The style is set on the circle too, since both it and
 * the element around it are animated.
 */
const spinnerSx = { flex: 'none', margin: '1px', '&, & circle': stillForm() } as const;

const lineSx = {
  width: '100%',
  gap: '6px',
  padding: '3px 4px',
  borderRadius: '6px',
  textAlign: 'left',
  '&:hover, &.Mui-focusVisible': { backgroundColor: 'action.hover' },
} as const;

const wordsSx = { flex: 'none', fontSize: '12px', color: 'text.secondary' } as const;

/**
 * Puts the border under the middle of the step's mark: 4px of padding, 16px of arrow, 6px of gap
 * and half of the 16px mark make 34px, the centre of a 2px line that starts at 33px.
 */
const contentSx = {
  margin: '4px 0 6px 33px',
  paddingLeft: '12px',
  borderLeft: '2px solid',
  borderColor: 'divider',
} as const;
