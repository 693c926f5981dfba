import type { RepairServicesPayload } from '@mirvo/domain/api/repair.ts';

/** A piece of work while it is being chosen. Work that was typed has no code, and at first no charge. */
export interface ServiceRow {
  key: string;
  code: string | null;
  name: string;
  charge: number | null;
}

let repairServiceRowSeq = 0;

export function newRepairServiceRow({ code, name, charge }: Omit<ServiceRow, 'key'>): ServiceRow {
  return { key: `s${++repairServiceRowSeq}`, code, name, charge };
}

/** `free` also clears the charges of rows that were chosen before the job was made free. */
export function repairServicesPayload(rows: readonly ServiceRow[], free: boolean): RepairServicesPayload {
  return rows
    .filter(({ code, name }) => code || name.trim())
    .map(({ code, name, charge }) => ({
      ...(code ? { code, name } : { name: name.trim() }),
      charge: free ? 0 : (charge ?? 0),
    }));
}
