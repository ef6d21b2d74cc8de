/*
 * Shows one package's licence in a modal dialog: name, version and licence identifier in the
 * title, the full text in a scrolling body, and the actions below. The caller decides when it
 * exists: the dialog is always open while mounted and asks to be removed through onClose, which
 * the close button and the dialog's own dismissal share.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import Typography from '@mui/material/Typography';
import { OpenWindowIcon } from '../../../icons/controlIcons';
import { CODE_FONT } from '../../../theme/codeFont';
import { openAddress } from '../../shared/helpAddresses';
import type { LicensedPackage } from './licenseList';

interface LicenseDialogProps {
  readonly shown: LicensedPackage;
  readonly onClose: () => void;
}

export function LicenseDialog({
  shown: { name, version, license, repository = '', text },
  onClose,
}: LicenseDialogProps) {
  return (
    <Dialog open fullWidth maxWidth="md" onClose={onClose}>
      <DialogTitle sx={{ fontSize: '16px', fontWeight: 700, overflowWrap: 'anywhere' }}>
        {name}{' '}
        <Typography component="span" variant="body2" color="textSecondary">
          {`${version} · ${license}`}
        </Typography>
      </DialogTitle>
      <DialogContent dividers>
        <Box component="pre" sx={textSx}>
          {text || `该组件未随包附带许可证全文，许可证为 ${license}，请参阅源码仓库。`}
        </Box>
      </DialogContent>
      <DialogActions>
        {/^https?:/.test(repository) && (
          <Button startIcon={<OpenWindowIcon />} onClick={() => openAddress(repository)}>
            源码仓库
          </Button>
        )}
        <Button onClick={onClose}>关闭</Button>
      </DialogActions>
    </Dialog>
  );
}

/**
 * The text keeps the line breaks of the licence file through pre-wrap, while long lines and
 * unbroken addresses still wrap inside the dialog.
 */
const textSx = {
  margin: 0,
  fontFamily: CODE_FONT,
  fontSize: '12px',
  lineHeight: 1.6,
  whiteSpace: 'pre-wrap',
  overflowWrap: 'anywhere',
  userSelect: 'text',
} as const;
