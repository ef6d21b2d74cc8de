/*
 * Shows the account, address and folder that a connection test will use and, below them, how the
 * test went. It starts no request: the draft, the running state and the result all come in as
 * props. A failure gets a second line of advice, which `adviceFor` picks by searching the text of
 * the failure for known words and status codes.
 */
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { Caption } from '../../../shared/texts';
import { useNoticeRoom } from '../../../shared/useNoticeRoom';
import type { PanelMessage } from '../../PanelAlert';
import { syncErrorAdvice } from '../../status/syncErrorAdvice';
import type { WebDavDraft } from '../draft';
import type { ServiceKind } from './AccountFields';

interface ConnectionCheckProps {
  readonly kind: ServiceKind;
  readonly draft: WebDavDraft;
  readonly testing: boolean;
  readonly testResult: PanelMessage | undefined;
}

const TEXTS = {
  nutstore: {
    server: '你的坚果云',
    advice:
      '如果你已确认账号和应用密码无误但仍然失败，可能是之前残留的错误配置在干扰，请返回上一步重新填写完整的密码。',
  },
  custom: { server: 'WebDAV 服务器', advice: '请检查地址、用户名和密码。' },
} as const;

/** The wizard's second step: what will be tried, and how that went. */
export function ConnectionCheck({ kind, draft, testing, testResult }: ConnectionCheckProps) {
  const { server } = TEXTS[kind];
  // `shown` may still hold a result while `testResult` is undefined. The alert is then drawn with
  // `visibility: hidden`, so it keeps its space and the layout doesn't jump.
  const [shown] = useNoticeRoom(testResult, testing);
  return (
    <>
      <Typography variant="body2" color="textSecondary">
        {`我们会用刚才填写的信息访问一次${server}，确认账户可以正常连接。 此过程不会修改任何数据。`}
      </Typography>
      <Box
        sx={{
          padding: '12px 16px',
          borderRadius: '8px',
          backgroundColor: 'action.hover',
          overflowWrap: 'anywhere',
        }}
      >
        <Caption>将测试以下连接：</Caption>
        <Typography variant="body2">账号：{draft.username}</Typography>
        <Typography variant="body2">WebDAV：{draft.baseUrl}</Typography>
        <Typography variant="body2">目录：{draft.rootPath}</Typography>
      </Box>
      {shown && (
        <Alert
          severity={shown.type}
          sx={{ overflowWrap: 'anywhere', visibility: testResult ? undefined : 'hidden' }}
        >
          {shown.type === 'success' ? '连接成功！正在为你跳转到「启用同步」步骤…' : shown.text}
          {shown.type === 'error' && (
            <Typography component="p" variant="caption" sx={{ marginTop: '4px' }}>
              {adviceFor(shown.text, kind, draft.baseUrl)}
            </Typography>
          )}
        </Alert>
      )}
    </>
  );
}

/** The password is no matter of a server that is out of order or can't be trusted, or that wants another kind of login. */
function adviceFor(failure: string, kind: ServiceKind, url: string): string {
  if (failure.includes('权限不足')) return syncErrorAdvice('refused', url).advice;
  // The code has to stand in parentheses: "(429)" and "(503)" match, while "(404)" goes on to the
  // last line and gets the advice on account data.
  if (/\((?:429|5\d\d)\)/.test(failure)) return syncErrorAdvice('server', url).advice;
  // An empty string leaves the failure text to stand without advice.
  return /Digest|证书|Wi-Fi/.test(failure) ? '' : TEXTS[kind].advice;
}
