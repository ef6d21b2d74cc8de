import { copyFileSync, mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { CloudSpeech } from '../../core/services/stt/CloudSpeech';
import { readPcmWav, SAMPLE_RATE } from '../../core/services/stt/readPcmWav';
import { STTService } from '../../core/services/stt/STTService';
import { removeFolder } from '../support/cleanUp';
import { responseFrame, SpeechCloud } from '../support/peers/speechCloud';
import { speakInto } from '../support/spokenFiles';

it('sends the cloud service a phone recording as WAV of 16 kHz, and Opus as it is', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-speech-'));
  const cloud = new SpeechCloud();
  await cloud.start();
  onTestFinished(() => {
    cloud.stop();
    return removeFolder(folder);
  });
  cloud.recognise = (socket) => socket.send(responseFrame(-1, 'Buy some coffee'));
  const stt = new STTService(undefined, new CloudSpeech(cloud.origin));
  const send = async (file: string) => {
    const answer = await stt.transcribeVolcengine(
      { volcAppId: 'a', volcToken: 't', volcResourceId: '' },
      file,
    );
    expect(answer).toEqual({ success: true, data: { text: 'Buy some coffee' } });
    // pop takes the latest entry, so each call sees its own. If none came, JSON.parse fails on the
    // text undefined, and the test with it.
    const [request, audio = Buffer.of()] = cloud.received.pop()?.frames.map(({ payload }) => payload) ?? [];
    return { format: JSON.parse(String(request)).audio.format, audio };
  };

  const { m4a } = speakInto(folder);
  const { format, audio } = await send(m4a);
  const samples = readPcmWav(audio);
  expect(format).toBe('wav');
  // More than a second of sound, and with the next check not silence.
  expect(samples.length).toBeGreaterThan(SAMPLE_RATE);
  expect(samples.some((sample) => sample > 0.1)).toBe(true);

  const opus = path.join(folder, 'memo.OPUS');
  // The bytes are still M4A: the name alone, in capitals too, decides that the file goes out as
  // ogg.
  copyFileSync(m4a, opus);
  expect((await send(opus)).format).toBe('ogg');
});
