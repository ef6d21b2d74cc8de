/**
 * Tells in English how the restore of a backup ended, what cloud sync does with the result, and
 * which services were switched off. The entries from assistant to widgets name such services. Only
 * safetyCopy has a placeholder, {path}.
 */
export const restore = {
  done: 'Backup restored',
  failed: 'The restore was not completed',
  syncs:
    'Cloud sync is on: what was restored goes to your other devices, and notes and todos made since the backup come back from the server if they were synced. Replaced text is in the history of its note.',
  safetyCopy: 'The former database is kept here:\n{path}',
  switchedOff:
    'In this backup, these send what you write to addresses or accounts that this computer has not used. They are off now:',
  switchOn:
    'To use one, check its address in the settings, enter its key or password again, and switch it on.',
  assistant: 'The AI assistant, with its automatic titles and tags and its scheduled tasks',
  webSearch: 'Web search',
  speech: 'Speech to text',
  caldav: 'CalDAV calendar',
  googleCalendar: 'Google Calendar',
  proxy: 'Network proxy',
  widgets: 'Widgets (they ask for your permission when opened)',
  read: 'OK',
};
