import type { SwitchedOff } from '../../../common/types/files/backup';
import type { DatabaseManager } from '../../dao/DatabaseManager';
import { PluginStorageDAO } from '../../dao/PluginStorageDAO';
import { SettingDAO } from '../../dao/SettingDAO';
import { keepClients } from '../clipper/ingress/Clients';
import { keepApprovals } from '../widgets/keepApprovals';
import { keepComputersOwn } from './keepComputersOwn';
import { settleOutwardServices } from './outwardServices';

/**
 * Whoever made a backup must not decide where this computer sends the user's words, or who may fetch them: that stays as it
 * was decided here. Answers what waits for the user now.
 */
export function keepRights(restored: DatabaseManager, own: DatabaseManager): readonly SwitchedOff[] {
  keepClients(new PluginStorageDAO(restored), new PluginStorageDAO(own));
  const [settings, ownSettings] = [new SettingDAO(restored), new SettingDAO(own)];
  keepComputersOwn(settings, ownSettings);
  const switchedOff = settleOutwardServices(settings, ownSettings);
  return keepApprovals(restored, own) ? [...switchedOff, { name: 'widgets' }] : switchedOff;
}
