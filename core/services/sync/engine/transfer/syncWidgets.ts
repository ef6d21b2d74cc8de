/*
 * Runs the widget synchronisation as one part of a larger pass and adds its counts to the tally of
 * the rest. Both entry points first check that widgets are switched on, then build a new
 * `WidgetSync` from the pass, so they work with the same cache path and agreed copy.
 */
import path from 'node:path';
import { errorMessage } from '../../../../../common/errorMessage';
import type { WidgetDAO } from '../../../../dao/WidgetDAO';
import { AgreedCopy } from '../../AgreedCopy';
import { STATE_FILES } from '../../stateFiles';
import { WidgetSync } from '../../WidgetSync';
import { isOn, type Pass } from '../Pass';
import type { Tally } from '../reconcile';

/** Adds the widgets' part to a pass. Their failure is counted, and never fails the pass. */
export async function syncWidgets(pass: Pass, widgetDAO: WidgetDAO, tally: Tally): Promise<Tally> {
  if (!isOn(pass, 'widgets')) return tally;
  const { uploaded, downloaded, errors, errorDetails } = await run(pass, widgetDAO);
  // Builds a new tally and leaves the one passed in unchanged; fields that widgets don't touch are
  // carried over.
  return {
    ...tally,
    uploaded: tally.uploaded + uploaded,
    downloaded: tally.downloaded + downloaded,
    errors: tally.errors + errors,
    errorDetails: [...tally.errorDetails, ...errorDetails],
  };
}

export function hasUnsentWidgets(pass: Pass, widgetDAO: WidgetDAO): boolean {
  return isOn(pass, 'widgets') && createWidgetSync(pass, widgetDAO).hasUnsent();
}

async function run(pass: Pass, widgetDAO: WidgetDAO) {
  try {
    return await createWidgetSync(pass, widgetDAO).run();
  } catch (error) {
    pass.log.error('[WidgetSync] 组件同步失败', error);
    // A throw counts as exactly one error with one detail: a tally with 2 errors leaves
    // `syncWidgets` with 3.
    return { uploaded: 0, downloaded: 0, errors: 1, errorDetails: [`组件同步失败：${errorMessage(error)}`] };
  }
}

function createWidgetSync(
  { client, config, userDataPath, sent, strays, log, now }: Pass,
  widgetDAO: WidgetDAO,
): WidgetSync {
  return new WidgetSync({
    client,
    rootPath: config.rootPath,
    cachePath: path.join(userDataPath, STATE_FILES.widgetCache),
    agreed: new AgreedCopy(widgetDAO.manager, userDataPath, 'widgets'),
    // Wrapped in an arrow function so that `info` is still called on `log`.
    log: (...parts) => log.info(...parts),
    sent,
    strays,
    widgetDAO,
    now,
  });
}
