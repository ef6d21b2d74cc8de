import { createHash } from 'node:crypto';
import { createReadStream } from 'node:fs';

/** A ready-made package somewhere on the web. */
export interface Release {
  readonly address: string;
  readonly sha256: string;
}

/** Nothing when the environment names none, which is the usual case. */
export function findRelease(env: NodeJS.ProcessEnv): Release | undefined {
  const address = env.ZEZAR_MCP_PACKAGE_URL?.trim();
  const sha256 = env.ZEZAR_MCP_PACKAGE_SHA256?.trim().toLowerCase();
  if (!address) return undefined;
  if (!sha256) throw new Error('未设置 ZEZAR_MCP_PACKAGE_SHA256，无法校验安装包，已拒绝下载');
  return { address, sha256 };
}

export async function checkDigest(archive: string, { sha256 }: Release): Promise<void> {
  const hash = createHash('sha256');
  for await (const chunk of createReadStream(archive)) hash.update(chunk);
  if (hash.digest('hex') !== sha256) throw new Error('安装包校验失败: SHA-256 与预期不符');
}
