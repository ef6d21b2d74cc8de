/*
 * Lays out a card with an icon, a title, a text and one button that calls onAccept. It keeps no
 * state, so whether and when the card appears is up to its user. On a narrow card the button wraps
 * below the text.
 */
import Box from '@mui/material/Box';
import type { SxProps, Theme } from '@mui/material/styles';
import type { AppIcon } from '../../icons/createAppIcon';
import { sxList } from '../../ui/styles/sxList';
import { ActionButton } from '../shared/ActionButton';
import { SettingsCard } from '../shared/SettingsCard';
import { Caption, CardTitle } from '../shared/texts';
import { IconTile } from './IconTile';

interface InvitationCardProps {
  readonly icon: AppIcon;
  readonly title: string;
  readonly text: string;
  readonly button: string;
  /**
   * Fills the button to make it stand out. Left out, the button is only outlined.
   */
  readonly isUrged?: boolean;
  readonly onAccept: () => void;
  /**
   * Applied after the card's own styles, so it can override them.
   */
  readonly sx?: SxProps<Theme>;
}

/** Tells of something that can be set up, and leads there. */
export function InvitationCard({ icon, title, text, button, isUrged, onAccept, sx }: InvitationCardProps) {
  return (
    <SettingsCard
      sx={[{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: '12px' }, ...sxList(sx)]}
    >
      <IconTile icon={icon} />
      <Box sx={{ flex: '1 1 140px', minWidth: 0 }}>
        <CardTitle>{title}</CardTitle>
        <Caption component="p">{text}</Caption>
      </Box>
      <ActionButton variant={isUrged ? 'contained' : 'outlined'} onClick={onAccept}>
        {button}
      </ActionButton>
    </SettingsCard>
  );
}
