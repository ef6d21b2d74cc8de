/*
 * Draws a bar with the number of selected items and the buttons that act on them. It keeps no
 * selection itself: the counts come in as props and a press only calls the matching callback.
 * Deleting and tagging are offered only if their callbacks are given, followed by `children` and
 * the custom actions. With nothing selected the bar disables its own action buttons, but
 * `children` must see to that themselves.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import Divider from '@mui/material/Divider';
import Fade from '@mui/material/Fade';
import type { CSSObject, Theme } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { ZezarTagIcon } from '../../icons/appIcons';
import { CloseIcon } from '../../icons/controlIcons';
import { TrashIcon } from '../../icons/trashIcons';
import { glassSx } from '../../theme/glass';
import { CompactIconButton } from '../CompactIconButton';

export interface MultiSelectBarProps {
  readonly visible?: boolean;
  readonly selectedCount?: number;
  readonly totalCount?: number;
  readonly itemType?: string;
  readonly onSelectAll: () => void;
  readonly onSelectNone: () => void;
  readonly onDelete?: () => void;
  readonly onSetTags?: () => void;
  readonly onClose: () => void;
  /** A button with a life of its own, before the custom actions. */
  readonly children?: ReactNode;
  readonly customActions?: readonly CustomAction[];
}

export interface CustomAction {
  /**
   * Serves as the React key, so it must be unique among the custom actions.
   */
  readonly key: string;
  readonly label: string;
  readonly icon: ReactNode;
  readonly onClick: () => void;
  readonly color?: 'primary' | 'success' | 'error' | 'inherit';
  /** Filled in its colour. */
  readonly variant?: 'text' | 'contained';
}

/** Counts what is selected in a list, and offers what can be done with all of it at once. */
export function MultiSelectBar({
  visible = false,
  selectedCount = 0,
  totalCount = 0,
  itemType = '项目',
  onSelectAll,
  onSelectNone,
  onDelete,
  onSetTags,
  onClose,
  children,
  customActions = [],
}: MultiSelectBarProps) {
  // The hidden bar is unmounted, so it fades in each time it appears but vanishes at once.
  if (!visible) return null;
  const isEmpty = selectedCount === 0;
  // Compares only the numbers, so `totalCount` must count the same items that `onSelectAll`
  // selects. At 5 of 5 the button offers to clear the selection; at 0 of 0 the first test keeps it
  // at selecting all.
  const isWhole = !isEmpty && selectedCount === totalCount;
  // Made a boolean because React would print the 0 of an empty `customActions` as text.
  const hasActions = Boolean(onDelete || onSetTags || children || customActions.length);

  return (
    <Fade in appear timeout={200}>
      <Box role="group" aria-label="多选" sx={barSx}>
        <CompactIconButton title="关闭多选" onClick={onClose}>
          <CloseIcon />
        </CompactIconButton>
        <Box component="span" aria-live="polite" sx={{ fontWeight: 600 }}>
          {`已选择 ${selectedCount} 个${itemType}`}
        </Box>
        <BarLine />
        <Button onClick={isWhole ? onSelectNone : onSelectAll}>{isWhole ? '取消全选' : '全选'}</Button>
        {hasActions && <BarLine />}
        {onDelete && (
          <Button
            color="inherit"
            disabled={isEmpty}
            startIcon={<TrashIcon />}
            onClick={onDelete}
            sx={{ '&:hover': { color: 'error.main' } }}
          >
            删除
          </Button>
        )}
        {onSetTags && (
          <Button color="inherit" disabled={isEmpty} startIcon={<ZezarTagIcon />} onClick={onSetTags}>
            设置标签
          </Button>
        )}
        {children}
        {customActions.map(({ key, label, icon, onClick, color, variant }) => (
          <Button
            key={key}
            color={color}
            variant={variant}
            disabled={isEmpty}
            startIcon={icon}
            onClick={onClick}
          >
            {label}
          </Button>
        ))}
        <Chip size="small" label={`${selectedCount}/${totalCount}`} sx={{ marginLeft: 'auto' }} />
      </Box>
    </Fade>
  );
}

function BarLine() {
  // Without `flexItem` a vertical divider has no height in a flex row.
  return <Divider orientation="vertical" flexItem sx={{ margin: '12px 6px' }} />;
}

/**
 * The glass style comes first, so the keys after it win. A minimum height instead of a fixed one
 * lets the bar grow when its buttons wrap, and the nested rule also sizes MUI buttons passed as
 * `children`.
 */
function barSx(theme: Theme): CSSObject {
  return {
    ...glassSx(theme, 'bar', { radius: 'md' }),
    flex: 'none',
    display: 'flex',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: '4px',
    minHeight: '44px',
    marginBottom: '8px',
    padding: '0 12px 0 8px',
    border: `1px solid ${theme.palette.divider}`,
    fontSize: '0.875rem',
    '& .MuiButton-root': { height: '30px', minWidth: 0, padding: '0 10px', whiteSpace: 'nowrap' },
  };
}
