/*
 * Issues an access token for the program's local HTTP endpoint and shows the client configuration
 * that carries it. The port comes from the bridge's status answer and feeds the address in the
 * caption. A click on the button runs the request; its answer goes into state, and that state
 * replaces the button with a warning, the finished configuration and a copy button. The token sits
 * in component state, so it is gone once the card unmounts.
 */
import Alert from '@mui/material/Alert';
import { useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import { findBridge } from '../../api/bridge';
import { requireData } from '../../api/requireData';
import { CopyIcon } from '../../icons/listIcons';
import { notifyError, notifySuccess } from '../../ui/notify/notify';
import { useAnswer } from '../../utils/hooks/useAnswer';
import { ActionButton } from '../shared/ActionButton';
import { SettingsCard } from '../shared/SettingsCard';
import { Caption, CardTitle } from '../shared/texts';
import { ConfigurationBlock } from './ConfigurationBlock';
import { httpConfiguration, mcpEndpoint } from './clientConfigurations';

const ISSUE_FAILED = '生成令牌失败';

/** The way into the running program. The token is kept nowhere but here, for as long as it is shown. */
export function McpHttpAccess() {
  // Undefined until a token has been issued. Its port then takes precedence over the one from the
  // status answer, so caption and configuration agree.
  const [access, setAccess] = useState<{ readonly token: string; readonly port: number }>();
  const [isIssuing, setIssuing] = useState(false);
  const status = useAnswer(async () => findBridge()?.clipper?.status(), { failure: '读取端口失败' });
  // A missing or failed answer, or port 0, ends up as undefined here, so that mcpEndpoint falls
  // back to its default 47831. A plain false would not trigger that default.
  const port = (status?.success && status.data?.port) || undefined;
  const issue = async () => {
    setIssuing(true);
    try {
      const answer = await findBridge()?.clipper?.issueToken('MCP 客户端');
      // Without a bridge the answer is undefined; the failed envelope put in its place sends that
      // case down the same path as a refused request.
      setAccess(requireData(answer ?? { success: false, error: ISSUE_FAILED }, ISSUE_FAILED));
    } catch (error) {
      notifyError(errorMessage(error) || ISSUE_FAILED);
    }
    // Reached after success and failure alike, because the catch doesn't throw on. Otherwise a
    // failed attempt would leave the button disabled.
    setIssuing(false);
  };

  return (
    <SettingsCard sx={{ display: 'grid', gap: '12px', '& > button': { justifySelf: 'start' } }}>
      <div>
        <CardTitle component="h3">HTTP 接入（Zezar 运行时可用）</CardTitle>
        <Caption component="div" sx={{ marginTop: '2px' }}>
          {`支持 Streamable HTTP 的客户端（如 Claude Code）可以直接连接 ${mcpEndpoint(access?.port ?? port)}。除笔记、待办等工具外，还提供剪藏网页（clip_url）和读取组件数据的工具。只接受本机访问，需要访问令牌。`}
        </Caption>
      </div>
      {access ? (
        <>
          <Alert severity="warning">
            令牌只显示这一次，请现在复制保存。可在“设置 → 网页剪藏”中取消授权。
          </Alert>
          <ConfigurationBlock>{httpConfiguration(access)}</ConfigurationBlock>
          <ActionButton startIcon={<CopyIcon />} onClick={() => copy(httpConfiguration(access))}>
            复制配置
          </ActionButton>
        </>
      ) : (
        <ActionButton disabled={isIssuing} onClick={issue}>
          生成访问令牌
        </ActionButton>
      )}
    </SettingsCard>
  );
}

function copy(configuration: string): void {
  appBridge.system.writeText(configuration).then(
    () => notifySuccess('已复制配置'),
    (error) => console.error('复制失败:', error),
  );
}
