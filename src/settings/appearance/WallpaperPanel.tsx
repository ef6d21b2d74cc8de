/*
 * Previews the chosen wallpaper, or invites the user to pick one, with the buttons to choose and
 * remove below. Everything turns on whether address is empty: it switches the picture, the texts
 * and the remove button together. The panel does no saving itself and only calls back to its
 * parent.
 */
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { toPageAddress } from '../../../common/addresses';
import { ImagesIcon } from '../../icons/cloudIcons';
import { ActionButton } from '../shared/ActionButton';
import { SettingsCard } from '../shared/SettingsCard';
import { Caption } from '../shared/texts';

interface WallpaperPanelProps {
  /** Empty while there is none. */
  readonly address: string;
  /**
   * Disables the choose button while a choice is under way. Removing stays possible.
   */
  readonly isChoosing: boolean;
  readonly onChoose: () => void;
  /**
   * Can be called only while there is an address, since the button isn't drawn without one.
   */
  readonly onRemove: () => void;
}

/**
 * The card's padding is set to zero so that the picture reaches its edges, and the parts below
 * bring their own. The picture fills a fixed height of 180px and is cropped rather than distorted.
 */
export function WallpaperPanel({ address, isChoosing, onChoose, onRemove }: WallpaperPanelProps) {
  return (
    <SettingsCard sx={{ padding: 0, overflow: 'hidden', borderColor: 'primary.main' }}>
      {address ? (
        <Box
          component="img"
          src={toPageAddress(address)}
          alt="当前壁纸"
          sx={{ display: 'block', width: '100%', height: '180px', objectFit: 'cover' }}
        />
      ) : (
        <Box sx={{ padding: '40px 16px', textAlign: 'center', backgroundColor: 'action.hover' }}>
          <ImagesIcon sx={{ fontSize: '32px', color: 'text.secondary' }} />
          <Typography variant="body2">还没有选择壁纸</Typography>
          <Caption>建议选择较暗或留白较多的图片，内容更易读</Caption>
        </Box>
      )}
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: '8px', padding: '12px 16px' }}>
        <Box sx={{ flex: '1 1 240px' }}>
          <Typography sx={{ fontSize: '13px', fontWeight: 600 }}>
            {address ? '当前已使用自定义壁纸' : '选择一张壁纸'}
          </Typography>
          <Caption component="div">
            壁纸只作为底层氛围背景，内容可读性主要受下方“背景遮罩”和“壁纸显现”影响。
          </Caption>
        </Box>
        <ActionButton disabled={isChoosing} onClick={onChoose}>
          {address ? '重新选择' : '选择图片'}
        </ActionButton>
        {address && (
          <ActionButton color="error" onClick={onRemove}>
            移除壁纸
          </ActionButton>
        )}
      </Box>
    </SettingsCard>
  );
}
