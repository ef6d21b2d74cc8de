/*
 * Checks the kind, reads the data into one common form and hands it to the donut or the axis chart
 * to measure. The optional title is measured here and stacked on top, so the bodies know nothing
 * of it. They are placed in a frame that is already moved down by the title's height.
 */
import { drawText, heightWithGap, optionalText } from '../../layout/texts';
import type { Primitive } from '../../tree/types';
import { measureAxisChart } from './axisChart';
import { measureDonut } from './donut';
import { readChartData } from './readChartData';

/** Made of ordinary elements, so that every bar and label can be edited afterwards. */
export const chart: Primitive = ({ props }, offered) => {
  const kind = props.get('kind') || 'bar';
  if (kind !== 'bar' && kind !== 'line' && kind !== 'donut') {
    throw new Error('chart.kind 只能是 bar、line 或 donut');
  }
  const data = readChartData(props);
  // An offered width beats the chart's own `w`.
  const w = offered ?? props.number('w') ?? (kind === 'donut' ? 360 : 420);
  const body = kind === 'donut' ? measureDonut(data, props, w) : measureAxisChart(kind, data, props, w);
  const title = optionalText(props.text('title'), 16, w);
  const head = heightWithGap(title, 14);

  return {
    w,
    h: head + body.h,
    place: (frame) => [
      drawText(title, frame.x, frame.y),
      ...body.place({ ...frame, y: frame.y + head, height: body.h }),
    ],
  };
};
