import { readFileSync, rmSync } from 'node:fs';
import path from 'node:path';
import { errorMessage } from '../../../common/errorMessage';
import { isRecord } from '../../../common/isRecord';
import type { RestoreReport } from '../../../common/types/files/backup';
import { writeFileAtomicSync } from '../../utils/files/atomicFile';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { jsonOrNothing } from '../../utils/jsonOrNothing';

const reportPath = () => path.join(getUserDataPath(), 'restore-report.json');

/** The outcome of a restore, for after the restart. It never fails: the restart comes in any case. */
export function writeRestoreReport(report: RestoreReport): void {
  try {
    writeFileAtomicSync(reportPath(), JSON.stringify(report));
  } catch (error) {
    console.warn('保存恢复结果失败:', errorMessage(error));
  }
}

/** Null unless there is one that the user hasn't read. */
export function readRestoreReport(): RestoreReport | null {
  try {
    const report = jsonOrNothing(readFileSync(reportPath(), 'utf8'));
    return isReport(report) ? report : null;
  } catch {
    return null;
  }
}

export function forgetRestoreReport(): void {
  rmSync(reportPath(), { force: true });
}

function isReport(value: unknown): value is RestoreReport {
  return isRecord(value) && (isRecord(value.data) || typeof value.error === 'string');
}
