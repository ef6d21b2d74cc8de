/*
 * Draws the user's picture as a button that answers clicks with a short text in a bubble beside
 * it. Clicks are counted in a ref: the first six each show a greeting, the seventh shows another
 * message, asks the app's bridge to toggle the developer tools and starts the count again.
 * useBubble holds the text and closes the bubble, while RailBubble only draws it.
 */
import Avatar from '@mui/material/Avatar';
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import { useRef } from 'react';
import { toPageAddress } from '../../../common/addresses';
import { useI18n } from '../../i18n/translate';
import { createAppIcon, glyph } from '../../icons/createAppIcon';
import { circle } from '../../icons/shapes';
import { useStore } from '../../store/useStore';
import { debugLogger } from '../../utils/debugLogger';
import { CHRISTMAS_GREETINGS, greetingKey } from './greetings';
import { RailBubble } from './RailBubble';
import { useBubble } from './useBubble';

const CLICKS_FOR_DEV_TOOLS = 7;

const PersonIcon = createAppIcon(
  'PersonIcon',
  glyph([
    circle(12, 8.2, 4.2),
    'M4 19.6C4.6 15.8 7.8 14 12 14C16.2 14 19.4 15.8 20 19.6A1.6 1.6 0 0 1 18.4 21.4H5.6A1.6 1.6 0 0 1 4 19.6Z',
  ]),
);

/** The user's picture. It greets whoever clicks it. */
export function RailAvatar() {
  const { t } = useI18n();
  const picture = useStore((state) => state.userAvatar);
  // An empty name falls back to the default as well, which ?? would let through.
  const userName = useStore((state) => state.userName) || t('profile.defaultUser');
  // Slow clicks count too, as no timer resets it. It is a ref because nothing drawn depends on it.
  const clicks = useRef(0);
  const { bubble, show } = useBubble();

  const greet = () => {
    clicks.current += 1;
    if (clicks.current < CLICKS_FOR_DEV_TOOLS) return show('greeting', `${pickGreeting()}，${userName}！`);
    clicks.current = 0;
    // Another kind than the greetings', whose timers may still be running and would otherwise
    // close this bubble early.
    show('devMode', t('profile.devModeEnabled'));
    void toggleDevTools();
  };
  const pickGreeting = () => {
    if (!useStore.getState().christmasMode) return t(greetingKey(new Date().getHours()));
    return CHRISTMAS_GREETINGS[Math.floor(Math.random() * CHRISTMAS_GREETINGS.length)];
  };

  return (
    <Box sx={{ position: 'relative', flex: 'none' }}>
      <ButtonBase
        aria-label={userName}
        onClick={greet}
        sx={{ borderRadius: '50%', '&.Mui-focusVisible': { outlineOffset: '2px' } }}
      >
        <Avatar
          src={picture ? toPageAddress(picture) : undefined}
          alt="用户头像"
          sx={{
            width: '32px',
            height: '32px',
            backgroundColor: 'primary.main',
            color: 'primary.contrastText',
          }}
        >
          <PersonIcon sx={{ fontSize: '20px' }} />
        </Avatar>
      </ButtonBase>
      <RailBubble isOpen={bubble.isOpen}>{bubble.text}</RailBubble>
    </Box>
  );
}

/**
 * Catches a failed call itself, so the click handler may drop the promise.
 */
async function toggleDevTools(): Promise<void> {
  try {
    const answer = await appBridge.window.toggleDevTools();
    if (answer.success) debugLogger.log('开发者工具已切换');
    else console.warn('切换开发者工具失败:', answer.error);
  } catch (error) {
    console.error('调用开发者工具切换失败:', error);
  }
}
