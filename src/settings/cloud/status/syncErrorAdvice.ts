/*
 * Finds the title and advice for a failed sync. The server address selects one of two tables, for
 * the preset provider or for other WebDAV servers, and the error category selects the entry, with
 * a general text where there is none.
 */
import type { SyncErrorCategory } from '../../../../common/types/sync/syncService';
import { isPresetProviderUrl } from '../webDavProvider';

interface Advice {
  readonly title: string;
  readonly advice: string;
}

/**
 * Partial, so a category may be left out of a table and then gets the general advice.
 */
type AdviceTable = Partial<Readonly<Record<SyncErrorCategory, Advice>>>;

export function syncErrorAdvice(category: SyncErrorCategory | null, url: string): Advice {
  const table = isPresetProviderUrl(url) ? PRESET_PROVIDER_ERROR_ADVICE : WEBDAV_ERROR_ADVICE;
  // Null is looked up as 'unknown', which neither table lists, so both end at the general advice.
  return table[category ?? 'unknown'] ?? GENERIC_SYNC_ERROR_ADVICE;
}

const PRESET_PROVIDER_ERROR_ADVICE: AdviceTable = {
  auth: {
    title: '账号或应用密码不正确',
    advice: '请确认坚果云用户名（邮箱）正确，且使用的是「应用密码」而不是登录密码。',
  },
  refused: {
    title: '坚果云拒绝了请求',
    advice: '当月流量可能已用完，应用密码也可能没有写权限。请在坚果云网页上查看。',
  },
  network: { title: '无法连接到坚果云', advice: '请检查网络连接，必要时尝试切换到代理或更稳定的网络。' },
  quota: { title: '坚果云空间不足', advice: '请前往坚果云释放空间，或升级套餐后再试。' },
  server: { title: '坚果云服务暂时不可用', advice: '稍后再试一次；若长时间无响应可以查看坚果云官方状态页。' },
};

const WEBDAV_ERROR_ADVICE: AdviceTable = {
  auth: { title: '用户名或密码不正确', advice: '请核对 WebDAV 服务端配置里的用户名和密码。' },
  refused: {
    title: 'WebDAV 服务器拒绝了请求',
    advice: '请让这个账号可以读写服务器上的同步文件夹。如果已经可以，再看服务器磁盘是否已满。',
  },
  network: {
    title: '无法连接到 WebDAV 服务器',
    advice: '请检查网络，以及 WebDAV 地址、域名解析和 HTTPS 证书是否正常。',
  },
  quota: { title: 'WebDAV 服务器空间不足', advice: '请清理服务器磁盘空间后再试。' },
  server: {
    title: 'WebDAV 服务器暂时不可用',
    advice: '稍后再试；自建服务器请确认 WebDAV 服务和反向代理都在正常运行。',
  },
};

const GENERIC_SYNC_ERROR_ADVICE: Advice = {
  title: '同步失败',
  advice: '请稍后重试。如果问题持续存在，可点击「测试连接」获取更详细的诊断信息。',
};
