/*
 * Lays out the phone page as two numbered steps, installing and connecting, between an
 * introduction and a warning. In the second step useConnectChoice supplies the options and the
 * choice: the tiles show both, and the connection code takes the choice alone. A click on a tile
 * flips a wish, the hook works out the choice again, and the changed choice makes ConnectionCode
 * start over.
 */
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { PROJECT } from '../../../common/projectAddresses';
import { isReservedAddress } from '../shared/helpAddresses';
import { NumberedStepHeading } from '../shared/NumberedStepHeading';
import { SettingsCard } from '../shared/SettingsCard';
import { ChecklistTile } from './ChecklistTile';
import { ConnectionCode } from './ConnectionCode';
import { DownloadCode } from './DownloadCode';
import { SETUP_CHECKLIST } from './setupChecklist';
import { useConnectChoice } from './useConnectChoice';

const STEP = { display: 'flex', flexDirection: 'column', gap: '12px' } as const;

/** Two codes for the phone: one that installs the program there, one that hands it this computer's accounts. */
export function PhoneConnectSettings() {
  // With a reserved address a short text stands in for the download code, which is then not
  // mounted and asks the core for nothing.
  return (
    <Stack spacing="12px">
      <SettingsCard>
        <Typography variant="body2" color="textSecondary">
          装上安卓版 Zezar，扫码就能把这台电脑的同步账号和 AI 设置填进手机。
        </Typography>
      </SettingsCard>
      <SettingsCard sx={STEP}>
        <NumberedStepHeading index={1}>下载手机版</NumberedStepHeading>
        {isReservedAddress(PROJECT.phoneApp) ? (
          <Typography variant="body2" color="textSecondary">
            手机版尚未发布
          </Typography>
        ) : (
          <DownloadCode />
        )}
      </SettingsCard>
      <ConnectStep />
      <Alert severity="warning">
        二维码里有密码和密钥，不要截图发给别人。主题等其他设置连上同步后会自动同步。
      </Alert>
    </Stack>
  );
}

/**
 * The choice is kept here and not in the page, so a flip or a reload of the options rerenders this
 * step and leaves the download code alone.
 */
function ConnectStep() {
  // Until the options arrive they are undefined and every part of the choice is false, so no code
  // is requested. Once the account turns out to be available, its default wish counts and the
  // first request goes out without a click.
  const { options, chosen, flip } = useConnectChoice();
  return (
    <SettingsCard sx={STEP}>
      <NumberedStepHeading index={2}>扫码连接</NumberedStepHeading>
      <Typography variant="body2" color="textSecondary">
        在手机版打开 <b>设置 → 同步 → 扫码连接电脑</b>，勾选要带过去的项：
      </Typography>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'flex-start', gap: '20px' }}>
        <Stack spacing="8px" sx={{ flex: '1 1 240px', minWidth: 0 }}>
          {SETUP_CHECKLIST.map((item) => (
            <ChecklistTile
              key={item.id}
              item={item}
              option={options?.[item.id]}
              isChosen={chosen[item.id]}
              onFlip={() => flip(item.id)}
            />
          ))}
        </Stack>
        <ConnectionCode chosen={chosen} />
      </Box>
    </SettingsCard>
  );
}
