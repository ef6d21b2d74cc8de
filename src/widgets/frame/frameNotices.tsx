/*
 * Draws the notices about a widget that was deleted, waits for approval or wants to reach hosts on
 * the network. They keep no state: the banners follow from the widget they are given, and its
 * permissions decide on the added warnings. Their buttons hand the request to askWidgets, together
 * with the text for a failure.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import type { WidgetSummary } from '../../../common/types/widgets/widgetSummary';
import { askWidgets } from '../../store/widgets/widgetActions';
import { FrameBanner } from './FrameBanner';
import type { WidgetFrameProps } from './frameTypes';
import { readsTexts, writesTexts } from './textAccess';

interface DeletedNoticeProps {
  readonly instanceId: string;
  readonly onRestored: () => void;
}

export function DeletedNotice({ instanceId, onRestored }: DeletedNoticeProps) {
  const restore = async () => {
    // The owner hears of it only after a restore that succeeded.
    if (await askWidgets('恢复失败', (widgets) => widgets.restoreInstance(instanceId))) onRestored();
  };
  return (
    <Box sx={deletedSx}>
      这个实例已删除，30 天内可以恢复。
      <Button size="small" onClick={restore}>
        恢复实例
      </Button>
    </Box>
  );
}

export function ApprovalBanner({ widget: { id, name, manifest } }: { readonly widget: WidgetSummary }) {
  const permissions = manifest.permissions.join('、') || '无';
  const canSend = readsTexts(manifest) && writesTexts(manifest);
  const warning = canSend ? '。它既能读取也能写入笔记或待办，可能借笔记把其中的文字传到网上' : '';
  return (
    <FrameBanner
      tone="warning"
      text={`「${name}」来自外部文件，请确认后再运行。它申请的权限：${permissions}${warning}`}
    >
      <Button size="small" onClick={() => askWidgets('操作失败', (widgets) => widgets.approve(id))}>
        允许运行
      </Button>
    </FrameBanner>
  );
}

interface NetworkBannerProps {
  readonly widget: WidgetSummary;
  readonly surface: WidgetFrameProps['surface'];
}

/** Nothing once the user has decided. On the widget's own page a "no" can be taken back. */
export function NetworkBanner({ widget: { id, name, manifest, network }, surface }: NetworkBannerProps) {
  // A "no" leaves the hosts pending, so both are looked at. On the surface "page" the banner then
  // stays, with only the button that allows.
  if (network.pending.length === 0 || (network.declined && surface !== 'page')) return null;
  // Reading alone is enough for the warning here, unlike in ApprovalBanner: an allowed host can be
  // sent the words directly, without a note in between.
  const canRead = readsTexts(manifest);
  const warning = canRead ? '。它也能读取你的笔记或待办，允许后可能把这些内容发送到上述网站' : '';
  const decline = () => askWidgets('操作失败', (widgets) => widgets.declineNetwork(id));
  const approve = () => askWidgets('操作失败', (widgets) => widgets.approveNetwork(id));
  return (
    <FrameBanner
      tone={canRead ? 'warning' : 'info'}
      text={`「${name}」想访问网络：${network.pending.join('、')}${warning}`}
    >
      {!network.declined && (
        <Button size="small" color="inherit" onClick={decline}>
          不允许
        </Button>
      )}
      <Button size="small" onClick={approve}>
        允许
      </Button>
    </FrameBanner>
  );
}

const deletedSx = {
  flex: 1,
  display: 'flex',
  flexWrap: 'wrap',
  placeContent: 'center',
  alignItems: 'center',
  gap: '4px 8px',
  padding: '16px 12px',
  color: 'text.secondary',
  fontSize: '13px',
} as const;
