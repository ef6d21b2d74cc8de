import { descendants } from '../../../../utils/xml';
import type { ZipView } from '../../containers/zip';
import { ENCRYPTED } from '../../limits';
import { xmlEntry } from '../archiveEntries';

/** The XML of an OpenDocument file's content. With a password the entry is there all the same, as cipher. */
export async function readContent(zip: ZipView): Promise<string> {
  const manifest = await xmlEntry(zip, 'META-INF/manifest.xml');
  if (descendants(manifest, 'encryption-data').length > 0) throw new Error(ENCRYPTED);
  const content = await zip.text('content.xml');
  if (!content) throw new Error('不是有效的 OpenDocument 文件');
  return content;
}
