/*
 * Stacks the sections for a stored account and gives them all the same props, so they share one
 * draft and one set of handlers. What is needed often stands open; the account's fields and the
 * irreversible actions are folded away.
 */
import { ActionButton } from '../../../shared/ActionButton';
import { FoldedCard } from '../../../shared/FoldedCard';
import { SettingRow } from '../../../shared/SettingRow';
import { PhoneConnectTeaser } from '../../PhoneConnectTeaser';
import { AccountHeader } from './AccountHeader';
import { AdvancedFields } from './AdvancedFields';
import { AutoSyncCard } from './AutoSyncCard';
import type { WebDavAccountProps } from './accountProps';
import { StorageMaintenanceCard } from './StorageMaintenanceCard';

/** Everything that can be done with a stored account. */
export function WebDavAccountCard(props: WebDavAccountProps) {
  // Cleaning up pictures is offered only while the sync is enabled; the other sections remain for
  // a paused account.
  return (
    <>
      <AccountHeader {...props} />
      <PhoneConnectTeaser />
      <AutoSyncCard {...props} />
      {props.syncStatus.enabled && <StorageMaintenanceCard {...props} />}
      <FoldedCard title="高级设置" caption="更换服务器或账号、修改远程目录或更新密码">
        <AdvancedFields {...props} />
      </FoldedCard>
      <FoldedCard danger title="危险操作" caption="这些操作不可恢复，请谨慎使用">
        <DangerRows {...props} />
      </FoldedCard>
    </>
  );
}

/**
 * The two rows wait for different things: the full check for a running sync, clearing for a change
 * to the account. Clearing is there even when the sync is paused, and it uses the same handler as
 * the button in the panel's banner.
 */
function DangerRows({ syncStatus, loading, syncing, handlers }: WebDavAccountProps) {
  return (
    <>
      {syncStatus.enabled && (
        <SettingRow
          primary="全量检查同步"
          secondary="仅用于修复 manifest 异常，不代表“本机覆盖云端”或“云端覆盖本机”"
          action={
            <ActionButton color="warning" disabled={syncing} onClick={handlers.onForceFull}>
              检查
            </ActionButton>
          }
        />
      )}
      <SettingRow
        primary="清除所有同步配置和缓存"
        secondary="将本地保存的账户、密码和同步缓存全部清空"
        action={
          <ActionButton color="error" disabled={loading} onClick={handlers.onClearAll}>
            清除
          </ActionButton>
        }
      />
    </>
  );
}
