/*
 * Shows the code that the channel answers with, and its address as text beside it. Until there is
 * an answer, the frame stays blank and the address line empty. The code is revealed from the
 * start, so it needs no click, no countdown and no placeholder, unlike the connection code.
 */
import Box from '@mui/material/Box';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { invokeChannel } from '../../api/bridge';
import { useAnswer } from '../../utils/hooks/useAnswer';
import { Caption } from '../shared/texts';
import { QrCodeImage } from './QrCodeImage';

/** Leads the phone to its edition of the program. */
export function DownloadCode() {
  const code = useAnswer(() => invokeChannel('sync:phone-download-qr'), { failure: '生成下载二维码失败' });

  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: '20px' }}>
      <QrCodeImage revealed image={code?.qr} size={150} />
      <Stack spacing="4px" sx={{ flex: '1 1 180px', minWidth: 0 }}>
        <Typography variant="body2">用手机扫一扫下载安卓安装包。</Typography>
        <Caption sx={{ overflowWrap: 'anywhere' }}>{code?.url}</Caption>
        <Caption>微信里打不开的话，点右上角「在浏览器中打开」。</Caption>
      </Stack>
    </Box>
  );
}
