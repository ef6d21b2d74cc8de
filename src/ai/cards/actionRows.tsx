/*
 * Draws the one-line forms of actions that are done, set aside or reverted. Each exported row
 * chooses a mark, a text and a trailing control, then hands them to the shared Row, which handles
 * layout and picks the solid or dashed look. Done and reverted rows take their words from the
 * result, while a set-aside row has just the action's title.
 */
import Box from '@mui/material/Box';
import type { Theme } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { SuccessIcon } from '../../icons/controlIcons';
import { ellipsisSx } from '../../ui/styles/ellipsisSx';
import { actionTitle } from './cardKinds';
import type { CardProps } from './cardProps';
import { ActionResultLink } from './parts/ActionResultLink';
import { CARD_WIDTH } from './parts/CardFrame';
import { CardButton } from './parts/cardParts';

// A card that asks nothing more of the user shrinks to one line.

type RowProps = Pick<CardProps, 'action'>;

export function ActionDoneRow({ action }: RowProps) {
  return (
    <Row mark={<SuccessIcon color="success" sx={{ fontSize: 16 }} />} text={resultText(action)}>
      <ActionResultLink action={action} />
    </Row>
  );
}

export function SetAsideActionRow({ action, onRestore }: RowProps & Pick<CardProps, 'onRestore'>) {
  // Any status but 'dismissed' reads as replaced by a newer proposal, so this row suits only those
  // two outcomes.
  const reason = action.status === 'dismissed' ? '已忽略' : '已被新方案替代';
  return (
    <Row isVoid mark={<b>{reason}</b>} text={actionTitle(action)}>
      {onRestore && <CardButton onClick={() => onRestore(action)}>恢复</CardButton>}
    </Row>
  );
}

export function ActionRevertedRow({ action }: RowProps) {
  return <Row isVoid text={`已撤销 · ${resultText(action)}`} />;
}

/**
 * An empty result message also falls back to the title, which a nullish check would not do.
 */
export function resultText(action: RowProps['action']): string {
  return action.resultMessage || actionTitle(action);
}

interface LineProps {
  /** Nothing has come of it. */
  readonly isVoid?: boolean;
  readonly mark?: ReactNode;
  readonly text: string;
  readonly children?: ReactNode;
}

/**
 * The title attribute keeps the full text within reach when the ellipsis cuts it.
 */
function Row({ isVoid, mark, text, children }: LineProps) {
  return (
    <Box sx={[rowSx, isVoid ? voidSx : doneSx]}>
      {mark}
      <p title={text}>{text}</p>
      {children}
    </Box>
  );
}

/**
 * The child selectors match direct b and p elements only, so a text mark must be a b to keep its
 * width.
 */
const rowSx = {
  display: 'flex',
  alignItems: 'center',
  gap: '8px',
  ...CARD_WIDTH,
  minHeight: 36,
  padding: '3px 4px 3px 12px',
  border: '1px solid',
  borderRadius: '10px',
  fontSize: '12.5px',
  '& > b': { flexShrink: 0, fontWeight: 600 },
  '& > p': {
    flex: 1,
    margin: '0 8px 0 0',
    ...ellipsisSx,
    // A long line must not widen the message around it.
    contain: 'inline-size',
  },
} as const;

const doneSx = { color: 'text.primary', borderColor: 'divider', backgroundColor: 'background.paper' };

/**
 * A function, because the border colour is read from the theme's custom section.
 */
const voidSx = ({ custom, palette }: Theme) => ({
  color: palette.text.secondary,
  borderStyle: 'dashed',
  borderColor: custom.surface.strongBorder,
});
