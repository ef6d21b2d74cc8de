/*
 * Asks the bridge for a QR code that carries the chosen parts and lets a click uncover it for a
 * minute. The outer component keys the inner one by the choice, so another choice mounts a fresh
 * one with no image and the countdown at zero. Inside, the image and the seconds left are separate
 * states, and the seconds alone decide whether the image is uncovered.
 */
import Box from '@mui/material/Box';
import { useEffect, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import { notifyError } from '../../ui/notify/notify';
import { Caption } from '../shared/texts';
import { QrCodeImage } from './QrCodeImage';
import type { ChosenParts } from './useConnectChoice';

const PHONE_QR_VISIBLE_SECONDS = 60;

/** The code holds passwords in readable form: it shows after a click, for a minute, and never for an earlier choice. */
export function ConnectionCode({ chosen }: { readonly chosen: ChosenParts }) {
  // Text rather than object identity: a new object with the same three values gives the same key,
  // so a mere rerender doesn't cut the countdown short.
  return <CodeOfOneChoice key={JSON.stringify(chosen)} {...chosen} />;
}

function CodeOfOneChoice(chosen: ChosenParts) {
  const image = useConnectQr(chosen);
  const [secondsLeft, setSecondsLeft] = useState(0);
  const revealed = secondsLeft > 0;

  // Depends on revealed and not on the seconds, so one interval serves the whole countdown. The
  // tick from 1 to 0 turns revealed false, and the cleanup stops the interval.
  useEffect(() => {
    if (!revealed) return;
    const ticker = setInterval(() => setSecondsLeft((left) => left - 1), 1000);
    return () => clearInterval(ticker);
  }, [revealed]);

  const withoutImage = Object.values(chosen).includes(true) ? '正在生成…' : '至少选择一项';
  return (
    <Box sx={{ marginX: 'auto', textAlign: 'center' }}>
      <QrCodeImage
        image={image}
        revealed={revealed}
        placeholder={image ? '点击显示二维码' : withoutImage}
        onReveal={() => setSecondsLeft(PHONE_QR_VISIBLE_SECONDS)}
      />
      <Caption component="p" sx={{ minHeight: '20px', marginTop: '6px' }}>
        {revealed && `${secondsLeft} 秒后自动隐藏`}
      </Caption>
    </Box>
  );
}

function useConnectQr({ sync, ai, stt }: ChosenParts): string | null {
  const [image, setImage] = useState<string | null>(null);
  useEffect(() => {
    if (!sync && !ai && !stt) return;
    // Silences the failure of a request whose choice is gone. A late image needs no such check:
    // the key has unmounted its component by then, and React ignores the state change.
    let isWanted = true;
    const fail = (reason: string) => isWanted && notifyError(reason || '生成二维码失败');
    appBridge.sync.connectQr({ sync, ai, stt }).then(
      (answer) => (answer.success ? setImage(answer.data?.qr ?? null) : fail(answer.error)),
      (error) => fail(errorMessage(error)),
    );
    return () => {
      isWanted = false;
    };
  }, [sync, ai, stt]);
  return image;
}
