/*
 * Packs a note as PDF, HTML and Markdown into one archive, together with its attachments and
 * pictures. The files are gathered first, since that fills the link maps with which the HTML and
 * the Markdown are then rewritten. What couldn't be found is listed in a text file inside the
 * archive and summed up in the returned warning.
 */
import type { NoteDocument } from '../../../../common/types/notes/noteDocument';
import { getShell } from '../../../shell';
import { getUserDataPath } from '../../../utils/files/userDataPath';
import { toBaseName } from '../fileNames';
import { tellOfPictures } from '../tellOfPictures';
import { writeZip } from '../writeZip';
import { BundleFiles } from './BundleFiles';
import { removeCardLinks, replaceCardLinks } from './cardLinks';
import { replaceReferences } from './textReferences';

interface BundleReport {
  readonly attachmentCount: number;
  /** "" when nothing is missing. */
  readonly warning: string;
}

/** Writes a note in three formats with copies of its files. Unpacked anywhere, all its links work. */
export async function exportBundle(
  target: string,
  { title, markdown = '', html = '', attachments }: Extract<NoteDocument, { readonly format: 'bundle' }>,
): Promise<BundleReport> {
  const files = new BundleFiles(getUserDataPath());
  // One after the other, because each call looks up what earlier ones added. At the same time, two
  // cards of one file could both miss it and copy it twice.
  for (const attachment of attachments ?? []) await files.addAttachment(attachment);
  // Comes after the attachments, so that a picture already linked under the same path isn't copied
  // again.
  await files.addPictures(markdown);

  const name = toBaseName(title);
  const pdf = await getShell().printer.toPdf(removeCardLinks(html));
  await writeZip(target, [
    ...files.attachments.entries,
    ...files.pictures.entries,
    { name: `${name}.pdf`, content: pdf.file },
    { name: `${name}.html`, content: replaceCardLinks(html, files.cardLinks) },
    { name: `${name}.md`, content: replaceReferences(markdown, files.textLinks) },
    { name: '导出说明.txt', content: describeBundle(name, files.missing) },
  ]);
  const { length: missingCount } = files.missing;
  const warnings = [
    missingCount > 0 && `${missingCount} 个附件未找到，详情见资料包内导出说明`,
    tellOfPictures(pdf.missingPictures),
  ];
  // Counts copied files, not cards: two cards that show one file count as one, and pictures aren't
  // included.
  return {
    attachmentCount: files.attachments.entries.length,
    warning: warnings.filter(Boolean).join('；'),
  };
}

/**
 * The name is the one the three documents carry in the archive, so the list matches what the
 * reader finds there.
 */
function describeBundle(name: string, missing: readonly string[]): string {
  return [
    'Zezar 导出资料包',
    '',
    `- ${name}.pdf：适合阅读和打印，附件以卡片形式呈现`,
    `- ${name}.html：保留版式，附件卡片可点击打开`,
    `- ${name}.md：可继续编辑，附件路径已改为资料包内相对路径`,
    '- attachments/：附件副本；Zezar 中的原文件未被移动或删除',
    '',
    ...(missing.length === 0
      ? ['所有检测到的本地附件均已打包。']
      : [`未找到的附件（${missing.length}）：`, ...missing.map((item) => `- ${item}`)]),
    '',
  ].join('\n');
}
