/*
 * Lays out one card for each entry of AI_CAPABILITY_CARDS in a grid and passes the same state on
 * to all of them.
 */
import Box from '@mui/material/Box';
import { SettingsSectionLabel } from '../../shared/SettingsSectionLabel';
import { Caption } from '../../shared/texts';
import { AiCapabilityCard, type CapabilityState } from './AiCapabilityCard';
import { AI_CAPABILITY_CARDS } from './capabilities';

/**
 * The section is the container that a wide card measures. Two columns of 240px and a gap of 12px
 * make 492px, the width from which such a card spans two columns; change these numbers together,
 * or the span would force a second column into a narrow list.
 */
export function AiCapabilityList(state: CapabilityState) {
  return (
    <Box component="section" sx={{ containerType: 'inline-size' }}>
      <SettingsSectionLabel>它能做什么</SettingsSectionLabel>
      <Caption component="p" sx={{ margin: '6px 0 12px' }}>
        在 AI 小窗和 AI 页面里都能用 · 新建和修改之前都会先给你确认
      </Caption>
      <Box
        sx={{ display: 'grid', gridTemplateColumns: 'repeat(auto-fill, minmax(240px, 1fr))', gap: '12px' }}
      >
        {AI_CAPABILITY_CARDS.map((capability) => (
          <AiCapabilityCard key={capability.id} capability={capability} {...state} />
        ))}
      </Box>
    </Box>
  );
}
