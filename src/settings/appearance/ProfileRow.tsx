/*
 * Shows the user's picture and name and lets both be changed. The name is kept as a local draft
 * while it is typed, and is written when the field loses focus or the user leaves. Once saved, the
 * draft is dropped and the field shows the stored name again. The picture has no draft: its
 * buttons hand the page to the helpers in avatar, which save and announce the result.
 */
import Avatar from '@mui/material/Avatar';
import Box from '@mui/material/Box';
import InputBase from '@mui/material/InputBase';
import type { CSSObject, Theme } from '@mui/material/styles';
import { useState } from 'react';
import { useI18n } from '../../i18n/translate';
import { PersonIcon } from '../../icons/assistantIcons';
import { useOnLeaving } from '../../store/saving/useOnLeaving';
import { settingRowSx } from '../../ui/styles/settings';
import { ActionButton } from '../shared/ActionButton';
import { Caption } from '../shared/texts';
import { useSetting, useSettingsPage } from '../shared/useSettingsPage';
import { changeAvatar, deleteAvatar } from './avatar';

/** The picture and the name with which the home page greets. */
export function ProfileRow() {
  const { t } = useI18n();
  const page = useSettingsPage();
  const avatar = useSetting('userAvatar');
  const name = useSetting('userName');
  // Undefined means that nothing is being edited. An empty string is a real draft, a name the user
  // has cleared, so the checks must not treat the two alike.
  const [typedName, setTypedName] = useState<string>();
  const saveName = async () => {
    if (typedName === undefined) return;
    // A draft equal to the stored name counts as saved without a write. If 'ab' is being saved and
    // the field already reads 'abc', the draft no longer equals what was saved, so it stays for
    // the next blur.
    const isSaved = typedName === name || (await page.saveSetting('userName', typedName));
    // What was refused stays, and so does what was typed meanwhile.
    if (isSaved) setTypedName((now) => (now === typedName ? undefined : now));
  };
  // Leaving may come without a blur, and the draft would be lost with the component.
  useOnLeaving(saveName);
  return (
    <Box sx={[settingRowSx, { flexWrap: 'wrap' }]}>
      <Avatar
        src={avatar || undefined}
        alt={t('settings.userAvatar')}
        sx={(theme) => avatarSx(theme, avatar !== '')}
      >
        <PersonIcon />
      </Avatar>
      <Box sx={{ flex: '1 1 120px', minWidth: 0 }}>
        <InputBase
          fullWidth
          value={typedName ?? name}
          placeholder={t('settings.userNamePlaceholder')}
          inputProps={{ 'aria-label': t('settings.userName') }}
          onChange={(event) => setTypedName(event.target.value)}
          onBlur={saveName}
          sx={{ fontSize: '14px', fontWeight: 600, '& input': { padding: 0 } }}
        />
        <Caption component="div">{t('settings.userNameHelper')}</Caption>
      </Box>
      <Box sx={{ display: 'flex', gap: '8px' }}>
        <ActionButton onClick={() => changeAvatar(page)}>
          {t(avatar ? 'settings.change' : 'settings.select')}
        </ActionButton>
        {avatar && (
          <ActionButton color="error" onClick={() => deleteAvatar(page)}>
            {t('settings.delete')}
          </ActionButton>
        )}
      </Box>
    </Box>
  );
}

/**
 * The ring in the primary colour is drawn only around a picture, not around the placeholder icon.
 */
function avatarSx({ palette }: Theme, hasPicture: boolean): CSSObject {
  return {
    width: '44px',
    height: '44px',
    color: palette.text.secondary,
    backgroundColor: palette.action.hover,
    border: hasPicture ? `2px solid ${palette.primary.main}` : 'none',
  };
}
