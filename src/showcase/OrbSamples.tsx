/*
 * Draws the wave orb with different sizes, percentages and colours side by side, with no state of
 * its own.
 */
import { WaveOrb } from '../ui/WaveOrb';
import { Section } from './Section';

export function OrbSamples() {
  return (
    <Section title="Wave orb" sx={{ gap: '24px' }}>
      <WaveOrb size={96} />
      <WaveOrb size={96} percent={25} />
      <WaveOrb percent={52} accentColor="#0f8a6d" />
      <WaveOrb percent={100} />
      <WaveOrb size={220} percent={8} label="<10%" />
    </Section>
  );
}
