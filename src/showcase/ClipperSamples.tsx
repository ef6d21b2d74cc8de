/*
 * Shows the clipper's settings panel with an in-memory bridge in place of the real one. Revoking a
 * client and saving settings change the status kept in this module, so a later status() call
 * returns the new values. Actions that need the program are refused with an error.
 */
import { parseTags } from '../../common/parseTags';
import type { ClipperStatus } from '../../common/types/ingress';
import type { ClipperBridge } from '../clipper/askClipper';
import { ClipperSettingsPanel } from '../clipper/ClipperSettingsPanel';
import { Section } from './Section';

/**
 * Lives as long as the module: changes outlast a remount of the panel and are gone after a reload.
 */
let status: ClipperStatus = {
  extensionDir: '/home/me/.config/Zezar/zezar-clipper',
  running: true,
  port: 47831,
  pairing: null,
  clients: [{ id: '1', name: 'Chrome', createdAt: Date.now(), lastUsedAt: null }],
  pluginEnabled: true,
  settings: { defaultTags: ['剪藏'], aiSummary: false, aiTags: true, createTodo: false },
};

const answer = async <Data,>(data: Data) => ({ success: true, data }) as const;
const refuse = async () => ({ success: false, error: 'Only the program can do that' }) as const;

/** The showcase has no core to ask. */
const sampleClipper: ClipperBridge = {
  status: () => answer(status),
  // The code is the same on each call, but its expiry moves: 300,000 ms is five minutes from the
  // call.
  createPairingCode: () => answer({ code: '482913', expiresAt: Date.now() + 300_000 }),
  listBrowsers: () => answer([{ id: 'chrome', name: 'Chrome', url: 'chrome://extensions' }]),
  revokeClient: () => {
    status = { ...status, clients: [] };
    return answer(true);
  },
  // Tags left out of the call keep their current value, and the other switches are merged over the
  // old ones. Saving only aiSummary therefore leaves the tags and aiTags as they were.
  saveSettings: ({ defaultTags = status.settings.defaultTags, ...switches }) => {
    status = {
      ...status,
      settings: { ...status.settings, ...switches, defaultTags: parseTags(defaultTags) },
    };
    return answer(status.settings);
  },
  issueToken: refuse,
  clipUrl: refuse,
  openExtensionFolder: refuse,
  openBrowserExtensions: refuse,
  copyExtensionPath: refuse,
  // Subscribing hands back an unsubscribe function that does nothing, so an effect can still call
  // it on cleanup.
  onClipped: () => () => {},
};

export function ClipperSamples() {
  return (
    <Section title="Web clipper" sx={{ display: 'block', maxWidth: '720px' }}>
      <ClipperSettingsPanel clipper={sampleClipper} />
    </Section>
  );
}
