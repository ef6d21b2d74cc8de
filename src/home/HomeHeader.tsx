import Avatar from '@mui/material/Avatar';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import ButtonBase from '@mui/material/ButtonBase';
import Tooltip from '@mui/material/Tooltip';
import { useState } from 'react';
import { toPageAddress } from '../../common/addresses';
import { useI18n } from '../i18n/translate';
import { PersonIcon } from '../icons/assistantIcons';
import { PlusIcon } from '../icons/controlIcons';
import { useHomeStore } from '../store/home';
import { useStore } from '../store/useStore';
import { pillButtonSx } from '../theme/pillButton';
import { oneLineSx, smallSx } from './card/pieces';
import type { HomeTodoStats } from './data/useHomeCardData';
import { homeGreetingKey, summariseDay } from './homeTexts';
import { AddCardPicker } from './picker/AddCardPicker';

interface HomeHeaderProps {
  readonly stats: HomeTodoStats;
  readonly onEditProfile: () => void;
}

export function HomeHeader({ stats, onEditProfile }: HomeHeaderProps) {
  const { t } = useI18n();
  // Trimmed in the selector, so that a name of mere spaces becomes '' and the greeting stands
  // without a comma.
  const userName = useStore((state) => state.userName?.trim());
  const isChristmas = useStore((state) => state.christmasMode);
  const editing = useHomeStore((state) => state.editing);
  // Date and greeting come from the same moment. They stay as they are until something renders the
  // header again.
  const now = new Date();
  // In Christmas mode the hour plays no part, and this greeting is not translated.
  const greeting = isChristmas ? '圣诞快乐' : t(homeGreetingKey(now.getHours()));

  return (
    <Box component="header" sx={{ display: 'flex', alignItems: 'center', gap: '10px' }}>
      <Box sx={{ flex: 1, minWidth: 0, fontSize: '13px', color: 'text.secondary' }}>
        <div>{now.toLocaleDateString('zh-CN', { month: 'long', day: 'numeric', weekday: 'long' })}</div>
        <Box component="h1" sx={headlineSx}>
          {userName ? `${greeting}，${userName}` : greeting}
        </Box>
        <div>{summariseDay(stats)}</div>
      </Box>
      {editing ? <EditControls /> : <EditButton />}
      <HomeAvatar onClick={onEditProfile} />
    </Box>
  );
}

/**
 * Reads the store at the click and subscribes to nothing; HomeHeader watches the flag and swaps
 * this button for the controls.
 */
function EditButton() {
  return (
    <ButtonBase
      onClick={() => useHomeStore.getState().setEditing(true)}
      sx={(theme) => ({ ...pillButtonSx(theme), flex: 'none', paddingInline: '14px', borderRadius: '999px' })}
    >
      编辑首页
    </ButtonBase>
  );
}

function EditControls() {
  // The clicked button is both the picker's anchor and the sign that it is wanted; null stands for
  // neither. The state goes with this component when editing ends, so the next round starts
  // without an open picker.
  const [pickerAnchor, setPickerAnchor] = useState<HTMLElement | null>(null);
  return (
    <>
      <Box sx={{ ...smallSx, display: { xs: 'none', md: 'block' } }}>拖动卡片调整顺序</Box>
      <Button
        size="small"
        variant="outlined"
        startIcon={<PlusIcon />}
        onClick={(event) => setPickerAnchor(event.currentTarget)}
      >
        添加卡片
      </Button>
      <Button size="small" variant="contained" onClick={() => useHomeStore.getState().setEditing(false)}>
        完成
      </Button>
      <AddCardPicker anchorEl={pickerAnchor} onClose={() => setPickerAnchor(null)} />
    </>
  );
}

/**
 * Without a picture the src stays undefined, and the Avatar falls back to its child, the person
 * icon. The alt text is empty because the tooltip's title already names the button.
 */
function HomeAvatar({ onClick }: { readonly onClick: () => void }) {
  const { t } = useI18n();
  const picture = useStore((state) => state.userAvatar);
  return (
    <Tooltip title={t('profile.editProfile')}>
      <ButtonBase
        onClick={onClick}
        sx={{ borderRadius: '50%', '&.Mui-focusVisible': { outlineOffset: '2px' } }}
      >
        <Avatar src={picture ? toPageAddress(picture) : undefined} alt="" sx={avatarSx}>
          <PersonIcon sx={{ fontSize: '20px' }} />
        </Avatar>
      </ButtonBase>
    </Tooltip>
  );
}

const headlineSx = {
  ...oneLineSx,
  margin: 0,
  fontSize: '26px',
  fontWeight: 700,
  lineHeight: 1.5,
  color: 'text.primary',
} as const;

/**
 * The colours serve the fallback icon, as an opaque picture covers them.
 */
const avatarSx = {
  width: '34px',
  height: '34px',
  backgroundColor: 'primary.main',
  color: 'primary.contrastText',
} as const;
