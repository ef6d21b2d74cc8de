import { openLink } from '../editor/markdown/links/openLink';

export function openBoardLink(link: string | null): void {
  openLink(link).catch((error) => console.error('打开白板链接失败:', error));
}
