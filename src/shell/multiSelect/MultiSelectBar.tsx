/*
 * Draws the bar above a list in multiple selection from the counts and callbacks it is given; it
 * keeps no state of its own. An action appears only if its callback, its note ids or its entry in
 * customActions was passed, and is disabled while nothing is selected. Closing and selecting all
 * stay possible then.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import Divider from '@mui/material/Divider';
import Fade from '@mui/material/Fade';
import type { CSSObject, Theme } from '@mui/material/styles';
import { ZezarTagIcon } from '../../icons/appIcons';
import { CloseIcon } from '../../icons/controlIcons';
import { glassSx } from '../../theme/glass';
import { CompactIconButton } from '../../ui/CompactIconButton';
import type { MultiSelectBarProps } from '../slotTypes';
import { TrashIcon } from '../trash/trashIcons';
import { ExportZipButton } from './ExportZipButton';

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
  exportNoteIds,
  customActions = [],
}: MultiSelectBarProps) {
  // The bar leaves at once, since nothing remains to be faded out; the fade below only plays when
  // it appears.
  if (!visible) return null;
  const isEmpty = selectedCount === 0;
  // With 0 of 0 the counts are equal, but nothing is selected, so the button still offers to
  // select all. With 5 of 5 it offers to clear the selection, with 2 of 5 to complete it.
  const isWhole = !isEmpty && selectedCount === totalCount;
  // Decides on the second divider, which would otherwise stand there with no action behind it. An
  // empty exportNoteIds array is truthy, so the export button still shows and disables itself; an
  // empty customActions counts as none.
  const hasActions = Boolean(onDelete || onSetTags || exportNoteIds || customActions.length);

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
        {exportNoteIds && <ExportZipButton ids={exportNoteIds} />}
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

/**
 * The bar centres its items, so the divider needs flexItem to stretch to the height of the row;
 * otherwise it would have no height to show.
 */
function BarLine() {
  return <Divider orientation="vertical" flexItem sx={{ margin: '12px 6px' }} />;
}

/**
 * The glass styles come first, so that the values below win where both set the same property.
 * Because the bar can wrap, it has a minimum height and not a fixed one. The button rule reaches
 * the export button as well, which gets no sx of its own here.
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
    fontSize: '0.85rem',
    '& .MuiButton-root': { height: '30px', minWidth: 0, padding: '0 10px', whiteSpace: 'nowrap' },
  };
}
