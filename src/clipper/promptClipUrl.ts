import type { ClipResult } from '../../common/types/plugins/clip';
import type { LongWorkEnding } from '../../common/types/system/longWork';
import { requireBridge } from '../api/bridge';
import { followUser } from '../store/followUser';
import { runLongWork } from '../store/longWork';
import { promptInput } from '../ui/notify/notify';

type Clipped = ClipResult & {
  /** Whether the user has turned to something else since they gave the address. */
  readonly hasGoneOn: () => boolean;
};

/** Asks for an address and clips its page; null when that was cancelled or has failed. */
export async function promptClipUrl(): Promise<Clipped | null> {
  const url = await promptInput({
    title: '剪藏网页链接',
    message: '粘贴网页链接，Zezar 会抓取正文并保存为笔记（公众号等需要登录的页面建议用浏览器扩展）。',
    placeholder: 'https://',
    confirmText: '剪藏',
  });
  if (!url) return null;
  const hasGoneOn = followUser();
  let clip: ClipResult | undefined;
  await runLongWork('clip', async () => {
    const answer = await requireBridge().clipper.clipUrl(url);
    if (!answer.success) return { severity: 'error', message: answer.error || '剪藏失败' };
    clip = answer.data;
    return clip && describe(clip);
  });
  return clip ? { ...clip, hasGoneOn } : null;
}

function describe(clip: ClipResult): LongWorkEnding {
  if (clip.duplicate) return { severity: 'success', message: `这个链接已经剪藏过：${clip.title}` };
  const missing = clip.images.total - clip.images.localized;
  if (missing === 0) return { severity: 'success', message: `已剪藏：${clip.title}` };
  return { severity: 'warning', message: `已剪藏：${clip.title}（${missing} 张图片未能保存）` };
}
