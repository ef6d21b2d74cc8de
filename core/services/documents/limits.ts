import { MB } from '../../../common/byteSizes';

export const MAX_DOCUMENT_BYTES = 100 * MB;
export const TIMEOUT_MS = 90_000;
export const MAX_HEAP_MB = 2048;
/** The heap's limit does not cover buffers, and a megabyte of an archive can unpack to a gigabyte. */
export const MAX_ENTRY_BYTES = 512 * MB;

export const TOO_LARGE = `文件过大，最多支持 ${MAX_DOCUMENT_BYTES / MB} MB`;
export const TOO_LARGE_OR_DAMAGED = '文件解析失败，文件可能过大或已损坏';
export const ENCRYPTED = '文档已加密，请先在 Office / WPS 中取消密码';
