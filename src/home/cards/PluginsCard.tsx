/*
 * Lists the first plugins on a home card, each with a dot for its state, and sums up the others in
 * one line. The meta shows the full number, and an empty list gives a hint instead of rows.
 */
import Box from '@mui/material/Box';
import type { PluginSnapshot } from '../../../common/types/plugins/plugin';
import { ZezarPluginIcon } from '../../icons/appIcons';
import { pluginDisplayName } from '../../ui/storeCards/storeEntries';
import { colorDotSx } from '../../ui/styles/colorDotSx';
import { HomeCard, type OpensTarget } from '../card/HomeCard';
import { EmptyText, oneLineSx, smallSx } from '../card/pieces';

/**
 * Seven plugins give five rows and a line for the other 2; exactly five give no such line.
 */
const MAX_ROWS = 5;

/**
 * Only an explicit false greys the dot: a plugin whose enabled is undefined is drawn as running.
 */
export function PluginsCard({
  plugins,
  onOpen,
}: OpensTarget & { readonly plugins: readonly PluginSnapshot[] }) {
  return (
    <HomeCard icon={ZezarPluginIcon} title="插件" meta={plugins.length} onOpen={onOpen}>
      {plugins.length === 0 && <EmptyText>还没有安装插件</EmptyText>}
      {plugins.slice(0, MAX_ROWS).map((plugin) => (
        <Box key={plugin.id} sx={{ display: 'flex', alignItems: 'center', gap: '9px', minHeight: '28px' }}>
          <Box
            sx={{
              ...colorDotSx(6),
              backgroundColor: plugin.enabled === false ? 'text.disabled' : 'success.main',
            }}
          />
          <Box sx={oneLineSx}>{pluginDisplayName(plugin)}</Box>
        </Box>
      ))}
      {plugins.length > MAX_ROWS && <Box sx={smallSx}>还有 {plugins.length - MAX_ROWS} 个</Box>}
    </HomeCard>
  );
}
