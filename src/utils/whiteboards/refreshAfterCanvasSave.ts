/** The canvas is saved by now, so a list that can't be loaded again is worth a warning and no more. */
export async function refreshAfterCanvasSave(
  refresh: (() => unknown) | null | undefined,
  result: { warnings?: readonly string[] },
): Promise<void> {
  try {
    await refresh?.();
  } catch (error) {
    console.warn('[whiteboardAI] 画布已保存，但列表刷新失败:', error);
    result.warnings = [...(result.warnings ?? []), '画布已保存，但列表刷新失败，请重新打开笔记列表'];
  }
}
