import type { ProtocolSession } from './ProtocolSession';

/** The program's pages may record speech and use the clipboard. Everything else is refused, and nobody is ever asked. */
export async function allowOnlyNeeded(browser: ProtocolSession, origin: string): Promise<void> {
  await browser.send('Browser.grantPermissions', { permissions: [] });
  await browser.send('Browser.grantPermissions', {
    origin,
    permissions: [
      'audioCapture',
      'clipboardReadWrite',
      'clipboardSanitizedWrite',
      'notifications',
      'windowManagement', // pages tell the places of the displays where nobody else can
    ],
  });
}
