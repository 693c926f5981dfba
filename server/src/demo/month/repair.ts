/*
 * Plans repair jobs at various stages for the sample month. Each row of JOBS takes in one job, and
 * the later stages are planned from inside that step, because only there are the job's id and
 * charge known.
 */
import { randomUUID } from 'node:crypto';
import { newRepairRequest } from '@mirvo/domain/api/repair.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import { REPAIR_PRESETS } from '@mirvo/domain/repair.ts';
import { advanceJob, deliverJob } from '#repair/jobSteps.ts';
import { takeRepairJob } from '#repair/takeJob.ts';
import { paidBy } from '../people.ts';
import type { Sample } from '../sample.ts';

const ADVANCE = 20_00;

/** The days ago on which each job was taken, started, ready and handed back, as far as it has come. */
const JOBS = [
  [27, 26, 25, 24],
  [21, 20, 19, 17],
  [14, 14, 12, 11],
  [8, 7, 6, 5],
  [6, 5],
  [4, 3, 2],
  [3, 2, 1],
  [2, 1],
  [0],
];

export function planRepair({ on, customers, pick }: Sample): void {
  // A short row leaves its later stages undefined, so [6, 5] is taken and started but goes no
  // further. A 0 is skipped in the same way, so it works only for the taking.
  for (const [taken = 0, started, ready, delivered] of JOBS)
    on(taken, 11, (shop) => {
      const { code, name, chargePaise: charge } = pick(REPAIR_PRESETS);
      const { id } = takeRepairJob(
        shop,
        newRepairRequest.parse({
          id: randomUUID(),
          customerId: pick(customers).id,
          pairType: pick(['SHOE', 'SPORTS', 'SANDAL', 'BOOT']),
          colour: pick(['Black', 'Brown', 'Tan']),
          size: pick(['6', '7', '8', '9']),
          services: [{ code, name, charge }],
          promisedDate: addDays(shop.today, 2),
          advance: paidBy('CASH', ADVANCE),
        }),
      );
      if (started) on(started, 12, (later) => advanceJob(later, id, 'IN_WORK'));
      if (ready) on(ready, 17, (later) => advanceJob(later, id, 'READY'));
      // The advance is already paid, so a charge of 150_00 would leave 130_00 to pay here.
      if (delivered)
        on(delivered, 18, (later) => deliverJob(later, id, { payments: paidBy('CASH', charge - ADVANCE), refund: [] }));
    });
}
