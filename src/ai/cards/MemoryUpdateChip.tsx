/*
 * A line under a reply tells which memories changed, opens into a list of them and offers to undo
 * them. Whether the changes are already undone comes in with `updates`; the component itself only
 * remembers whether the list is open and whether an undo is running. Remarks on what was withheld
 * or missed are drawn separately, so they appear even when nothing changed.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import type { MemoryUpdates } from '../../../common/types/ai/conversation';
import { MemoryIcon } from '../../icons/assistantIcons';
import { ellipsisSx } from '../../ui/styles/ellipsisSx';
import { describeMemoryChange, memoryUpdateSummary } from './cardTexts';
import { BulletList } from './parts/cardParts';

interface MemoryUpdateChipProps {
  readonly updates: MemoryUpdates | undefined;
  readonly onUndo: () => unknown;
  readonly variant?: 'chip' | 'pill';
}

/**
 * The key type follows the possible values of `missed`, so a new reason doesn't compile until it
 * has a sentence here.
 */
const MISSED: Readonly<Record<NonNullable<MemoryUpdates['missed']>, string>> = {
  notReady: '记忆没有更新：记忆引擎还没有就绪，请在「设置 → 记忆引擎」中查看',
  off: '记忆没有更新：「对话后自动记忆」已关闭，可在「设置 → 记忆引擎」中打开',
  failed: '记忆没有更新：保存失败，请再说一次',
};

/** What the assistant has remembered by itself after a reply, and the way to take that back. */
export function MemoryUpdateChip(props: MemoryUpdateChipProps) {
  return (
    <Box sx={{ display: 'flex', flexDirection: 'column', gap: '4px', minWidth: 0, maxWidth: '100%' }}>
      <Changes {...props} />
      {props.updates?.withheld && <Remark>密码、密钥和证件号不会存入记忆</Remark>}
      {props.updates?.missed && <Remark>{MISSED[props.updates.missed]}</Remark>}
    </Box>
  );
}

function Remark({ children }: { readonly children: string }) {
  return (
    <Typography variant="caption" sx={{ color: 'text.secondary' }}>
      {children}
    </Typography>
  );
}

function Changes({ updates, onUndo, variant = 'chip' }: MemoryUpdateChipProps) {
  const [isOpen, setIsOpen] = useState(false);
  const [isUndoing, setIsUndoing] = useState(false);
  // This has to stay below the two `useState` calls, because React needs the same hooks in the
  // same order on each render.
  if (!updates?.changes?.length) return null;

  const { changes, reverted } = updates;
  // Only a list made up entirely of deletions is called deleted; one deletion and one addition
  // count as an update.
  const done = changes.every(({ op }) => op === 'delete') ? '记忆已删除' : '记忆已更新';
  const label = reverted ? '已撤销记忆更新' : `${done}：${memoryUpdateSummary(changes)}`;
  // After an undo the label is no longer a switch, and an open list disappears as well.
  const toggle = reverted ? {} : { onClick: () => setIsOpen(!isOpen), 'aria-expanded': isOpen };
  const undo = async () => {
    // The chip stays clickable during an undo, so this check is what stops a second click from
    // starting another.
    if (isUndoing) return;
    setIsUndoing(true);
    try {
      await onUndo();
    } finally {
      // Also runs when the undo fails, so that the chip offers 撤销 again.
      setIsUndoing(false);
    }
  };

  return (
    <>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '6px' }}>
        {variant === 'chip' ? (
          <Chip
            size="small"
            variant="outlined"
            icon={<MemoryIcon />}
            label={label}
            sx={{ minWidth: 0 }}
            {...toggle}
          />
        ) : (
          <Button size="small" disabled={reverted} sx={pillSx} {...toggle}>
            <MemoryIcon sx={{ fontSize: 14 }} />
            <span>{label}</span>
          </Button>
        )}
        {!reverted && (
          <Chip
            size="small"
            color={variant === 'pill' ? 'primary' : 'default'}
            label={isUndoing ? '撤销中…' : '撤销'}
            onClick={undo}
            sx={{ flexShrink: 0 }}
          />
        )}
      </Box>
      {isOpen && !reverted && <BulletList items={changes.map(describeMemoryChange)} />}
    </>
  );
}

const pillSx = {
  gap: '4px',
  minWidth: 0,
  padding: '1px 6px',
  fontSize: '12px',
  fontWeight: 400,
  '&, &.Mui-disabled': { color: 'text.secondary' },
  '& > span:first-of-type': { ...ellipsisSx },
} as const;
