/*
 * Offers the configuration text for the installed server and lists the steps for putting it into
 * the desktop client. The text comes ready-made from the caller and goes to the clipboard on a
 * click. Success turns the button green for a short while; failure is logged and handed to the
 * caller, which decides how to tell the user.
 */
import Box from '@mui/material/Box';
import { CheckIcon } from '../../icons/actionIcons';
import { CopyIcon } from '../../icons/listIcons';
import { CODE_FONT } from '../../theme/codeFont';
import { useBriefValue } from '../../utils/hooks/useBriefValue';
import { ActionButton } from '../shared/ActionButton';
import { SettingsCard } from '../shared/SettingsCard';
import { CardTitle } from '../shared/texts';
import { ConfigurationBlock } from './ConfigurationBlock';

interface StdioInstructionsProps {
  /** Missing while the installation's place is not known. */
  readonly configuration?: string;
  /**
   * Called after a rejected clipboard write; it gets no error, as that is logged here.
   */
  readonly onCopyFailed: () => void;
}

/**
 * Milliseconds for which the button reports the copy.
 */
const COPIED_MS = 2000;

/** How a client is told to start the installed server. */
export function StdioInstructions({ configuration, onCopyFailed }: StdioInstructionsProps) {
  // Nothing in this component sets it back to undefined; the hook is given the duration for that.
  const [isCopied, setCopied] = useBriefValue<true>(COPIED_MS);
  const copy = async () => {
    try {
      // The button is disabled without a configuration, so the fallback serves the type and isn't
      // reached by a click.
      await appBridge.system.writeText(configuration ?? '');
      // Set after the await, so the button reports success once the write has gone through and not
      // before.
      setCopied(true);
    } catch (error) {
      console.error('复制失败:', error);
      onCopyFailed();
    }
  };

  return (
    <SettingsCard sx={{ display: 'grid', gap: '12px' }}>
      <CardTitle component="h3">配置 Claude Desktop:</CardTitle>
      <ActionButton
        fullWidth
        variant="contained"
        color={isCopied ? 'success' : 'primary'}
        startIcon={isCopied ? <CheckIcon /> : <CopyIcon />}
        disabled={!configuration}
        onClick={copy}
      >
        {isCopied ? '已复制' : '复制配置'}
      </ActionButton>
      <Box sx={stepsSx}>
        <div>1. 点击上方按钮复制配置 JSON</div>
        <div>2. 打开 Claude Desktop 配置文件</div>
        <Box sx={{ paddingLeft: '16px' }}>
          <div>
            • Windows: <code>%APPDATA%\Claude\claude_desktop_config.json</code>
          </div>
          <div>
            • macOS: <code>~/Library/Application Support/Claude/claude_desktop_config.json</code>
          </div>
        </Box>
        <div>
          3. 将复制的配置粘贴到 <code>mcpServers</code> 对象中
        </div>
        <div>4. 保存文件并重启 Claude Desktop</div>
      </Box>
      {configuration && <ConfigurationBlock>{configuration}</ConfigurationBlock>}
    </SettingsCard>
  );
}

/**
 * The paths are long and have few places to break, hence the wrapping anywhere. They are also made
 * selectable, so that a user can copy one by hand.
 */
const stepsSx = {
  fontSize: '13px',
  lineHeight: 1.8,
  color: 'text.secondary',
  overflowWrap: 'anywhere',
  '& code': { fontFamily: CODE_FONT, fontSize: '12px', userSelect: 'text' },
} as const;
