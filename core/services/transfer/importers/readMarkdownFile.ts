import path from 'node:path';
import type { MarkdownImport } from '../../../../common/types/files/externalFile';
import { parseFrontMatter } from '../../externalFiles/frontMatter';
import { toLineFeeds } from '../../externalFiles/textEncoding';
import type { ImageService } from '../../images/ImageService';
import { writeTagsInHtml } from '../readHtmlBlocks';
import { VAULT_CONFIG } from './ObsidianImporter';
import { parseFrontMatter as readFrontMatter } from './obsidian/frontMatter';
import { isUntitledExport } from './obsidian/noteFields';
import { keepProperties } from './obsidian/properties';
import { storeInlineImages } from './obsidian/storeInlineImages';
import { VaultImages } from './obsidian/VaultImages';

/** What a single Markdown file becomes as a note. The pictures beside it are stored as those of a vault are. */
export async function readMarkdownFile(
  text: string,
  file: string,
  images: Pick<ImageService, 'saveImage' | 'saveImageFromPath'>,
): Promise<MarkdownImport> {
  const lines = toLineFeeds(text);
  const { body, ...fields } = parseFrontMatter(lines);
  const complete = body ? lines : `${lines}\n`; // Its last line can be the closing one.
  const { frontMatter } = readFrontMatter(complete);
  const written = body === lines ? lines : keepProperties(complete, frontMatter);
  const missing = new Set<string>();
  const tellMissing = collectIn(missing);
  const pictures = new VaultImages(path.dirname(file), VAULT_CONFIG, {
    addWarning: tellMissing,
    processImage: async (picture) => {
      if (!path.isAbsolute(picture)) return tellMissing(picture); // Nobody knows where the file lies.
      return images.saveImageFromPath(picture, path.basename(picture)).catch(() => tellMissing(picture));
    },
  });
  const shown = await storeInlineImages(await pictures.importNoteImages(written, file), images);
  const content = await writeTagsInHtml(shown);
  return {
    ...fields,
    title: fields.title || (isUntitledExport(frontMatter, file) ? '' : null),
    content,
    missingImages: [...missing],
    otherFiles: await listOtherFiles(content, file),
  };
}

/** A single file can come from anybody and lie among the user's own, so it takes none of these along. */
async function listOtherFiles(text: string, file: string): Promise<string[]> {
  if (!path.isAbsolute(file)) return [];
  const names = new Set<string>();
  const tell = collectIn(names);
  const files = new VaultImages(path.dirname(file), VAULT_CONFIG, {
    addWarning: tell,
    processImage: async (picture) => tell(picture),
    processAttachment: async (attachment) => tell(attachment),
  });
  await files.importNoteFiles(text, file);
  return [...names];
}

/** Stores nothing, but keeps the name of each file for the user. */
function collectIn(names: Set<string>): (file: string) => undefined {
  return (file) => {
    names.add(path.basename(file));
    return undefined;
  };
}
