import type { Direction, VaultProgress } from './vaultProgress';

export const VAULT_WORDS = {
  import: { title: '从 Obsidian 导入', verb: '导入', items: '文件', start: '选择 Vault 文件夹导入' },
  export: { title: '导出到 Obsidian', verb: '导出', items: '笔记', start: '选择文件夹导出' },
} as const;

/** Of a long list, the first few tell enough. */
const SHOWN_FAILURES = 10;

/** How a run went, and what is missing. */
export function summarize(
  direction: Direction,
  {
    successCount,
    errorCount,
    warningCount,
    failures,
  }: Extract<VaultProgress, { readonly phase: 'completed' }>,
) {
  const { verb } = VAULT_WORDS[direction];
  return {
    severity: errorCount + warningCount > 0 ? ('warning' as const) : ('success' as const),
    lines: [
      `${verb}完成！成功：${successCount} 个，失败：${errorCount} 个`,
      ...failures.slice(0, SHOWN_FAILURES),
      ...(warningCount > 0 ? [`警告：${warningCount} 个`] : []),
    ],
  };
}
