import { requireBridge } from '../../../api/bridge';
import { notifyFailure, reportResult } from '../../../ui/notify/notify';
import { makeElement } from '../makeElement';

/** Stored files are named after their content. */
const STORED_NAME = /^[\da-f]{40}\./i;

/** Stands for a file that can only be opened. */
export function createAttachmentCard(address: string, label: string): HTMLButtonElement {
  const { name, badge } = describeAttachment(address, label);
  const card = makeElement(
    'button',
    { type: 'button', className: 'markdown-attachment', title: `打开 ${name}` },
    makeElement('span', { className: 'markdown-attachment-badge' }, badge),
    makeElement('span', { className: 'markdown-attachment-name' }, name),
  );
  // For who copies it into a note.
  Object.assign(card.dataset, { storedFile: address, storedName: name });
  card.addEventListener('click', () => void openAttachment(address));
  return card;
}

export function describeAttachment(address: string, label: string, unnamed = '附件') {
  const path = address.replace(/\?.*$/s, '');
  const fileName = path.slice(path.lastIndexOf('/') + 1);
  const [, extension = ''] = /\.([a-z\d]+)$/i.exec(fileName) ?? [];
  return {
    name: label.trim() || fileName.replace(STORED_NAME, '') || unnamed,
    badge: extension.slice(0, 4).toUpperCase() || '文件',
  };
}

/** Never rejects: the user is told of a failure. */
export async function openAttachment(address: string): Promise<void> {
  try {
    reportResult(await requireBridge().attachments.open(address), '打开附件');
  } catch (error) {
    notifyFailure(error, '打开附件失败');
  }
}
