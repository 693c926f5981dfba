import type { TransportDetails } from '@mirvo/domain/api/wholesale/bills.ts';

/** The fields that are filled in, trimmed; nothing when none is. */
export function compactFields(transport: TransportDetails): TransportDetails | undefined {
  const filled = Object.entries(transport)
    .filter(([, value]) => value !== '' && value != null)
    .map(([name, value]) => [name, typeof value === 'string' ? value.trim() : value]);
  return filled.length > 0 ? Object.fromEntries(filled) : undefined;
}

export const hasValidPincode = ({ pincode }: TransportDetails) => !pincode || pincode.length === 6;
