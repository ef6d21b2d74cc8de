/** In SQL: the moment from which on the time in the trash counts at the earliest, after a restore or a leap of the clock. */
export const TRASH_START = "ifnull((SELECT value FROM settings WHERE key = 'trash_retention_since'), '')";
