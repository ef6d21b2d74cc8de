/*
 * Keeps the clipper's status, the current pairing code and the time it is measured against. `load`
 * refreshes them on mounting, after a sync, after a revocation and on a timer that runs while a
 * code is valid.
 */
import { useCallback, useEffect, useState } from 'react';
import type { ClipSettingsPatch } from '../../common/types/plugins/clip';
import type { ClipperStatus, IngressClient, PairingCode } from '../../common/types/plugins/ingress';
import { dataOf } from '../api/requireData';
import { onSynced } from '../store/onSynced';
import { confirmAction } from '../ui/notify/notify';
import { EarlyAnswer } from '../utils/EarlyAnswer';
import { askClipper, type ClipperBridge } from './askClipper';

const POLL_MS = 2000;

export interface ShownCode {
  readonly code: string;
  readonly secondsLeft: number;
}

const early = new EarlyAnswer<void, ClipperStatus | undefined>(async () =>
  dataOf(await appBridge.clipper.status()),
);

/** Before the settings are drawn. */
export const askForClipperStatus = () => early.ask();

/** The clipper's state and what changes it. The core is asked again and again only while a code shows. */
export function useClipperStatus(clipper: ClipperBridge) {
  const [status, setStatus] = useState<ClipperStatus | undefined>(() => early.find());
  const [pairing, setPairing] = useState<PairingCode>();
  // The time is state, so setting it redraws the countdown and lets the code expire.
  const [now, setNow] = useState(Date.now);
  const isPairing = pairing !== undefined && now < pairing.expiresAt;

  const load = useCallback(async () => {
    const answer = await clipper.status().catch((error) => console.error('[Clipper] 读取状态失败:', error));
    // A failed request leaves the last known status on the screen.
    if (!answer?.success || !answer.data) return;
    setStatus(answer.data);
    setNow(Date.now());
    // An answer without a pairing doesn't clear the code, which then shows until it expires.
    if (answer.data.pairing) setPairing(answer.data.pairing);
  }, [clipper]);

  useEffect(() => {
    void load();
    return onSynced(() => void load());
  }, [load]);
  useEffect(() => {
    // The effect depends on `isPairing`, not on `now`, so a tick doesn't restart the timer. The
    // tick that passes the expiry ends it.
    if (!isPairing) return;
    const timer = setInterval(() => {
      setNow(Date.now());
      void load();
    }, POLL_MS);
    return () => clearInterval(timer);
  }, [isPairing, load]);

  const createCode = async () => {
    const created = await askClipper(clipper.createPairingCode(), '生成配对码失败');
    if (!created) return;
    setPairing(created);
    // `now` may be minutes old. Left 60 seconds behind, a code valid for 300 would show 360.
    setNow(Date.now());
  };
  const revoke = async ({ id, name }: IngressClient) => {
    const message = `取消与「${name}」的配对？该设备需要重新配对才能继续剪藏。`;
    if (!(await confirmAction({ title: '取消配对', message, confirmText: '取消配对' }))) return;
    await askClipper(clipper.revokeClient(id), '取消配对失败');
    // Runs even after a failure, so the list shows what the core really holds.
    await load();
  };
  const save = async (patch: ClipSettingsPatch) => {
    const settings = await askClipper(clipper.saveSettings(patch), '保存失败');
    // Takes the settings the core answered, not the patch, and keeps the rest of the status.
    if (settings) setStatus((last) => last && { ...last, settings });
  };

  const shownCode: ShownCode | null = isPairing
    ? { code: pairing.code, secondsLeft: Math.round((pairing.expiresAt - now) / 1000) }
    : null;
  return { status, shownCode, createCode, revoke, save };
}
