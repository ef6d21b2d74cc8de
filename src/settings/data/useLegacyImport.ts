/*
 * Runs the import of a chosen file and keeps the state of the dialog that goes with it.
 * importLegacyData asks for a path and hands the work to runLongWork; importFrom turns the report
 * into a status text and a verdict on whether it is whole. A whole import puts its count into the
 * state, which starts a timer that closes the dialog and announces the count. After a partial one
 * the dialog stays open until close is called.
 */
import { useEffect, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import { requireData } from '../../api/requireData';
import { translate } from '../../i18n/translate';
import { runLongWork } from '../../store/longWork';
import { useError } from '../../ui/notify/useError';
import { useIsShown } from '../../utils/hooks/useIsShown';
import { useSettingsPage } from '../shared/useSettingsPage';

interface ImportDialog {
  readonly open: boolean;
  /** From 0 to 100. */
  readonly progress: number;
  readonly status: string;
  /** How many notes were made, until that has been announced. */
  readonly imported?: number;
}

/** How long the dialog shows a finished import. */
const LINGER_MS = 2000;

/** Imports a file that the user chooses, and holds what the dialog says meanwhile. */
export function useLegacyImport() {
  const { showSnackbar } = useSettingsPage();
  const { showError } = useError();
  const [dialog, setDialog] = useState<ImportDialog>({ open: false, progress: 0, status: '' });
  const isShown = useIsShown();
  const close = () => setDialog((last) => ({ ...last, open: false }));

  // Taken out of the dialog so that the effect depends on the count alone. Closing the dialog
  // early keeps the count, so the timer runs on and the success is still announced.
  const count = dialog.imported;
  useEffect(() => {
    if (count === undefined) return;
    const timer = setTimeout(() => {
      setDialog((last) => ({ ...last, open: false, imported: undefined }));
      showSnackbar(translate('settings.importSuccess', { count }), 'success');
    }, LINGER_MS);
    return () => clearTimeout(timer);
  }, [count, showSnackbar]);

  // Answers undefined, so that after a catch a failure can be told from the null that selectFile
  // may give.
  const tellFailure = (error: unknown): undefined => {
    console.error('Import failed:', error);
    showError(undefined, '导入失败');
    setDialog({ open: true, progress: 0, status: `导入失败：${errorMessage(error)}` });
    showSnackbar(translate('settings.importFailed'), 'error');
  };
  const importLegacyData = async () => {
    setDialog({ open: true, progress: 0, status: '选择文件...' });
    const filePath = await appBridge.dataImport.selectFile().catch(tellFailure);
    // With null there is nothing to tell and the dialog closes. With undefined tellFailure has
    // already written the reason into the dialog, which must stay open.
    if (filePath === null) close();
    if (!filePath) return;
    setDialog({ open: true, progress: 25, status: '正在导入数据...' });
    await runLongWork(
      'dataImport',
      async () => {
        try {
          const { imported, isWhole, status } = await importFrom(filePath);
          // What is missing stays until it has been read.
          setDialog({ open: true, progress: 100, status, ...(isWhole && { imported }) });
          return { severity: isWhole ? 'success' : 'warning', message: status };
        } catch (error) {
          // The dialog and the notices belong to this page, so they are used only while it is
          // shown. The error is thrown on in both cases, so that runLongWork learns of it.
          if (isShown()) tellFailure(error);
          throw error;
        }
      },
      { isShown },
    );
  };
  return { ...dialog, close, importLegacyData };
}

async function importFrom(filePath: string) {
  const report = requireData(await appBridge.dataImport.importNotes({ filePath }), '未知错误');
  const { notes, todos } = 'details' in report ? report.details : { notes: report, todos: undefined };
  const imported = notes.successCount;
  const status = `导入完成！成功导入 ${imported} 条笔记`;
  const missing = notes.errorCount + (todos?.errorCount ?? 0);
  const errors = [...notes.errors, ...(todos?.errors ?? [])];
  // The error texts decide, not the counts: with texts but no counted errors the import is still
  // not whole, and the status then leaves out the number.
  if (errors.length === 0) return { imported, isWhole: true, status };
  const refused = missing > 0 ? `，${missing} 条没有导入` : '';
  return { imported, isWhole: false, status: `${status}${refused}：\n${errors.join('\n')}` };
}
