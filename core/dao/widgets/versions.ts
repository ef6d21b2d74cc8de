/*
 * Keeps a numbered history of each widget's code. Adding takes the highest stored number plus one
 * and then drops what has fallen out of the newest 50, so numbers keep rising while old rows go.
 * Listing reads the length of the code in place of the code, which is fetched for one version at a
 * time.
 */
import type { Database } from 'better-sqlite3';
import type { WidgetVersion } from '../../../common/types/widgets/widget';
import { prepareOnce } from '../prepareOnce';

/** How many versions of its code a widget keeps. */
export const MAX_VERSIONS = 50;

/** An earlier state of a widget with its code. */
export interface WidgetVersionCode extends Omit<WidgetVersion, 'size'> {
  readonly code: string;
}

/** Answers the number of the new version. */
export function addVersion(db: Database, widgetId: string, code: string, note = ''): number {
  const version = latestVersion(db, widgetId) + 1;
  prepareOnce(
    db,
    'INSERT INTO widget_versions (widget_id, version, code, note, created_at) VALUES (?, ?, ?, ?, ?)',
  ).run(widgetId, version, code, note, Date.now());
  // Version 51 gives the bound 1, so version 1 goes and 2 to 51 stay. Up to version 50 the bound
  // is 0 or less and nothing goes.
  prepareOnce(db, 'DELETE FROM widget_versions WHERE widget_id = ? AND version <= ?').run(
    widgetId,
    version - MAX_VERSIONS,
  );
  return version;
}

/** 0 for a widget without versions. */
export function latestVersion(db: Database, widgetId: string): number {
  const newest = prepareOnce<{ version: number | null }>(
    db,
    'SELECT max(version) AS version FROM widget_versions WHERE widget_id = ?',
  ).get(widgetId);
  // Without matching rows max() still yields one row, holding null; the 0 makes the first version
  // 1.
  return newest?.version ?? 0;
}

/** Newest first. */
export function listVersions(db: Database, widgetId: string): WidgetVersion[] {
  return prepareOnce<WidgetVersion>(
    db,
    `SELECT version, note, created_at, length(code) AS size FROM widget_versions
     WHERE widget_id = ? ORDER BY version DESC`,
  ).all(widgetId);
}

export function getVersion(db: Database, widgetId: string, version: number): WidgetVersionCode | null {
  const found = prepareOnce<WidgetVersionCode>(
    db,
    'SELECT version, code, note, created_at FROM widget_versions WHERE widget_id = ? AND version = ?',
  ).get(widgetId, version);
  return found ?? null;
}

export function isStoredVersion(db: Database, widgetId: string, code: string): boolean {
  const found = prepareOnce(db, 'SELECT 1 FROM widget_versions WHERE widget_id = ? AND code = ?');
  return found.get(widgetId, code) !== undefined;
}
