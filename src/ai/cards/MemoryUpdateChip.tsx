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

/** What the assistant has remembered by itself after a reply, and the way to take that back. */
export function MemoryUpdateChip(props: MemoryUpdateChipProps) {
  return (
    <Box sx={{ display: 'flex', flexDirection: 'column', gap: '4px', minWidth: 0, maxWidth: '100%' }}>
      <Changes {...props} />
      {props.updates?.withheld && (
        <Typography variant="caption" sx={{ color: 'text.secondary' }}>
          密码、密钥和证件号不会存入记忆
        </Typography>
      )}
    </Box>
  );
}

function Changes({ updates, onUndo, variant = 'chip' }: MemoryUpdateChipProps) {
  const [isOpen, setIsOpen] = useState(false);
  const [isUndoing, setIsUndoing] = useState(false);
  if (!updates?.changes?.length) return null;

  const { changes, reverted } = updates;
  const done = changes.every(({ op }) => op === 'delete') ? '记忆已删除' : '记忆已更新';
  const label = reverted ? '已撤销记忆更新' : `${done}：${memoryUpdateSummary(changes)}`;
  const toggle = reverted ? {} : { onClick: () => setIsOpen(!isOpen), 'aria-expanded': isOpen };
  const undo = async () => {
    if (isUndoing) return;
    setIsUndoing(true);
    try {
      await onUndo();
    } finally {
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
