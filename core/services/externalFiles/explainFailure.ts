import { errorMessage } from '../../../common/errorMessage';
import { errorCode } from '../../utils/codedError';

const GONE = '文件已被移动、改名或删除';
const REFUSED = '没有权限，或者文件正被另一个程序占用';

/** The system gives its reasons in English, with the path of a file that the user may never have heard of. */
const REASONS: Readonly<Record<string, string>> = {
  ENOENT: GONE,
  ENOTDIR: GONE,
  EACCES: REFUSED,
  EPERM: REFUSED,
  EBUSY: REFUSED,
  EROFS: '磁盘是只读的',
};

/** Why a file from outside can't be read or written, in words for the user. */
export function explainFailure(error: unknown): string {
  return REASONS[errorCode(error) ?? ''] ?? errorMessage(error);
}
