import type { ClipResult } from '../../common/types/plugins/clip';
import { requireBridge } from '../api/bridge';
import { followUser } from '../store/followUser';
import { notifySuccess, notifyWarning, promptInput } from '../ui/notify/notify';
import { askClipper } from './askClipper';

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
  const clip = await askClipper(requireBridge().clipper.clipUrl(url), '剪藏失败');
  if (!clip) return null;
  const missing = clip.duplicate ? 0 : clip.images.total - clip.images.localized;
  if (clip.duplicate) notifySuccess(`这个链接已经剪藏过：${clip.title}`);
  else if (missing > 0) notifyWarning(`已剪藏：${clip.title}（${missing} 张图片未能保存）`);
  else notifySuccess(`已剪藏：${clip.title}`);
  return { ...clip, hasGoneOn };
}
