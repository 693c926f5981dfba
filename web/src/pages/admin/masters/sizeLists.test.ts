/*
 * Pins down how typed sizes are split, shortened and capped, and how pairs follow their sizes.
 */
import { expect, it } from 'vitest';
import { addSizes, filledSizes, openGrid, withSizes } from './sizeLists.ts';

it('adds typed sizes once each, in capitals, up to sixty', () => {
  expect(addSizes(['7'], '7, 8 8 9')).toEqual({ sizes: ['7', '8', '9'], repeated: true });
  expect(addSizes([], ' uk 10,extra-extra-wide')).toEqual({ sizes: ['UK', '10', 'EXTRA-EXTR'], repeated: false });
  const sixty = Array.from({ length: 60 }, (_, size) => String(size));
  expect(addSizes(sixty, 'XL').sizes).toEqual(sixty);
});

it('keeps pairs with their sizes from opening a ratio, through another chart, to saving it', () => {
  // Size 13 is not on the chart, so it comes after the chart's sizes.
  const opened = openGrid({ sizes: ['7', '13', '6'], pairs: [2, 3, 1] }, ['5', '6', '7']);
  expect(opened).toEqual({ sizes: ['5', '6', '7', '13'], pairs: [0, 1, 2, 3] });
  // Size 6 loses its pair with the change of chart, and 8 drops out for having none.
  expect(filledSizes(withSizes(opened, ['13', '8', '7']))).toEqual({ sizes: ['13', '7'], pairs: [3, 2] });
});
