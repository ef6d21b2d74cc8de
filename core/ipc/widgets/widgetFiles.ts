import path from 'node:path';
import type { WidgetCreation } from '../../../common/types/widgets/widgetSummary';
import type { WidgetService } from '../../services/widgets/WidgetService';
import { type DesktopWindow, getShell } from '../../shell';
import { writeFileAtomic } from '../../utils/files/atomicFile';
import { readPlainFile } from '../../utils/files/readPlainFile';

// A widget's file is its document as it stands.

const FILTER_NAME = 'Zezar 组件';

/** Null when the user picks no file. The widget gets no permission before the user approves it. */
export async function importWidget(
  widgets: WidgetService,
  window: DesktopWindow,
): Promise<WidgetCreation | null> {
  const { canceled, filePaths } = await getShell().dialogs.showOpenDialog(
    {
      title: '导入组件',
      properties: ['openFile'],
      filters: [{ name: FILTER_NAME, extensions: ['html', 'htm'] }],
    },
    window,
  );
  const [file] = filePaths;
  if (canceled || !file) return null;
  return widgets.createWidget({
    code: (await readPlainFile(file)).toString('utf8'),
    source: 'import',
    trusted: false,
    versionNote: `从 ${path.basename(file)} 导入`,
  });
}

/** Answers the path of the file, or null when the user picks none. */
export async function exportWidget(
  widgets: WidgetService,
  id: string,
  window: DesktopWindow,
): Promise<string | null> {
  const { name, code } = await widgets.getWidget(id, { withCode: true });
  const fileName = (name || 'widget').replace(/[\\/:*?"<>|]/g, '_');
  const { canceled, filePath } = await getShell().dialogs.showSaveDialog(
    {
      title: '导出组件',
      defaultPath: `${fileName}.zezar-widget.html`,
      filters: [{ name: FILTER_NAME, extensions: ['html'] }],
    },
    window,
  );
  if (canceled || !filePath) return null;
  await writeFileAtomic(filePath, code);
  return filePath;
}
