/*
 * Lets the stored account's address, folder and password be edited in place, and offers a
 * connection test and the way into switching accounts. Typing goes into the shared draft, and
 * leaving a field calls onSave. The outcome comes back as `advancedMessage` and is shown right
 * above the fields.
 */
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Stack from '@mui/material/Stack';
import { ActionButton } from '../../../shared/ActionButton';
import { ConfigField } from '../../../shared/form/ConfigField';
import { useNoticeRoom } from '../../../shared/useNoticeRoom';
import { DEFAULT_SYNC_ROOT, DEFAULT_WEBDAV_URL, isPresetProviderUrl } from '../../webDavProvider';
import { storedDraft, type WebDavDraft } from '../draft';
import type { WebDavAccountProps } from './accountProps';

/** Server, folder and password of the stored account. Each is saved when its field is left. */
export function AdvancedFields(props: WebDavAccountProps) {
  const { syncStatus, draft, setDraft, loading, testing, syncing, advancedMessage, handlers } = props;
  // Taken from the stored address, so the labels don't change under the user while a new address
  // is typed.
  const isPreset = isPresetProviderUrl(storedDraft(syncStatus).baseUrl);
  // The three fields share one onSave, which isn't told which of them was left; it has to find out
  // from the draft what has changed.
  const field = (name: keyof WebDavDraft) => ({
    value: draft[name],
    onChange: (text: string) => setDraft({ [name]: text }),
    onLeave: handlers.onSave,
  });
  // The draft never holds the stored password, so the field looks empty either way. These texts
  // are what tells the user whether leaving it empty is enough.
  const passwordTexts = syncStatus.config.hasSavedPassword
    ? {
        placeholder: '留空表示继续使用已保存密码',
        help: '留空不会清除旧密码；输入新密码并离开输入框后自动更新。',
      }
    : {
        placeholder: '请输入完整的密码',
        help: `首次配置必须填写完整的${isPreset ? '坚果云应用' : ''}密码。`,
      };
  // The notice can outlast its message while a test or a change is running. It is then hidden but
  // still takes up its space, so the fields below don't jump up and down again.
  const [notice] = useNoticeRoom(advancedMessage, testing || loading);
  return (
    <Stack spacing="16px" sx={{ paddingTop: '10px', paddingBottom: '16px' }}>
      {notice && (
        <Alert
          severity={notice.type}
          sx={{ overflowWrap: 'anywhere', visibility: advancedMessage ? undefined : 'hidden' }}
        >
          {notice.text}
        </Alert>
      )}
      <ConfigField
        {...field('baseUrl')}
        label="WebDAV 地址"
        placeholder={DEFAULT_WEBDAV_URL}
        help="离开输入框后保存"
      />
      <ConfigField
        {...field('rootPath')}
        label="远程根目录"
        placeholder={DEFAULT_SYNC_ROOT}
        help="同步数据保存在 WebDAV 的哪个目录下，修改后会自动保存"
      />
      <ConfigField
        {...field('password')}
        {...passwordTexts}
        masked
        label={isPreset ? '更新应用密码' : '更新密码'}
      />
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '8px' }}>
        <ActionButton busy={testing} disabled={loading} onClick={handlers.onTest}>
          {testing ? '测试中…' : '测试连接'}
        </ActionButton>
        <ActionButton disabled={loading || syncing} onClick={handlers.onSwitch}>
          更换服务器或账号
        </ActionButton>
      </Box>
    </Stack>
  );
}
