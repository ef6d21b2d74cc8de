/*
 * Invites the user to connect a phone, and opens the matching settings tab through the store when
 * the button is pressed.
 */
import Box from '@mui/material/Box';
import type { SxProps, Theme } from '@mui/material/styles';
import { useStore } from '../../store/useStore';
import { SECTION_ICONS } from '../sectionIcons';
import { InvitationCard } from './InvitationCard';

/**
 * Has to stay in step with the tab values that the store's setSettingsTabValue works with.
 */
const CONNECT_PHONE_TAB = 15;

interface PhoneConnectTeaserProps {
  readonly sx?: SxProps<Theme>;
  /** With it the card stands in a box of this style. */
  readonly wrapperSx?: SxProps<Theme>;
}

export function PhoneConnectTeaser({ sx, wrapperSx }: PhoneConnectTeaserProps) {
  const openTab = useStore((state) => state.setSettingsTabValue);
  const card = (
    <InvitationCard
      icon={SECTION_ICONS.phone}
      title="连接手机"
      text="扫码把同步账号和 AI 设置带到手机"
      button="去连接"
      onAccept={() => openTab(CONNECT_PHONE_TAB)}
      sx={sx}
    />
  );
  // Without a wrapper style no extra box is added.
  return wrapperSx ? <Box sx={wrapperSx}>{card}</Box> : card;
}
