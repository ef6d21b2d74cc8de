/*
 * Puts questions for a path to the user through the dialogs it is given, and answers with one path
 * or, on cancel, undefined. The public methods choose title, filters and kind of dialog, and the
 * private ones show it. Nothing here looks at the disk or at the format of the chosen file, so
 * callers must check what they get.
 */
import type { NoteFileFormat } from '../../../common/types/files/noteTransfer';
import type { Dialogs, FileFilter, OpenDialogOptions } from '../../shell';
import { supportedFormats } from './noteFiles/formats';

const FILTERS = {
  json: { name: 'JSON 文件', extensions: ['json'] },
  csv: { name: 'CSV 文件', extensions: ['csv'] },
  md: { name: 'Markdown 文件', extensions: ['md', 'markdown'] },
  txt: { name: '文本文件', extensions: ['txt'] },
  all: { name: '所有文件', extensions: ['*'] },
} as const;

/** Nothing when the user cancels. */
type Choice = Promise<string | undefined>;

/** Asks the user where to read and where to write. */
export class PathQuestions {
  constructor(private readonly dialogs: Dialogs) {}

  anyFile(): Choice {
    return this.openFile('选择要导入的文件', [FILTERS.json, FILTERS.txt, FILTERS.md, FILTERS.csv]);
  }

  notesSource(): Choice {
    return this.openFile('导入笔记', [FILTERS.json, FILTERS.csv, FILTERS.md, FILTERS.txt]);
  }

  notesTarget(jsonName: string, format: NoteFileFormat): Choice {
    const { name, extensions } = supportedFormats[format];
    // Only an ending is exchanged: `json-1.json` with the format `md` becomes `json-1.md`. A name
    // that does not end in json stays as it is.
    return this.save('导出笔记', jsonName.replace(/json$/, format), { name, extensions });
  }

  settingsSource(): Choice {
    return this.openFile('导入设置', [FILTERS.json]);
  }

  settingsTarget(fileName: string): Choice {
    return this.save('导出设置', fileName, FILTERS.json);
  }

  folderSource(): Choice {
    return this.open({ title: '选择导入文件夹', properties: ['openDirectory'] });
  }

  vaultSource(): Choice {
    return this.open({ title: '选择 Obsidian Vault 文件夹', properties: ['openDirectory'] });
  }

  vaultTarget(): Choice {
    // Unlike the questions for reading, this one also asks for the means to make a new folder.
    return this.open({ title: '选择导出文件夹', properties: ['openDirectory', 'createDirectory'] });
  }

  private openFile(title: string, filters: readonly FileFilter[]): Choice {
    // The filter for all files goes last, so the user can still pick a file with an unusual
    // ending, and an import has to cope with that.
    return this.open({ title, filters: [...filters, FILTERS.all], properties: ['openFile'] });
  }

  private async open(options: OpenDialogOptions): Choice {
    const { canceled, filePaths } = await this.dialogs.showOpenDialog(options);
    // One path is wanted, so the first is taken. An empty list gives undefined, the same as a
    // cancelled dialog.
    return canceled ? undefined : filePaths[0];
  }

  private async save(title: string, defaultPath: string, filter: FileFilter): Choice {
    const { canceled, filePath } = await this.dialogs.showSaveDialog({
      title,
      defaultPath,
      filters: [filter, FILTERS.all],
    });
    return canceled ? undefined : filePath;
  }
}
