import { formatRupees } from '@mirvo/domain/money.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { joinParts } from '#ui/format.ts';

export const formatBpOneDecimal = (bp: number | null | undefined): string =>
  bp == null ? '—' : `${Math.round(bp / 10) / 10}%`;

export const articleTitle = ({ articleNo, name }: { articleNo: string; name: string }): string =>
  joinParts(articleNo, name);

/** A figure at cost in whole rupees, or nothing for staff who may not see it and where the server gave none. */
export function useCostText(): (paise: number | null | undefined) => string | undefined {
  const seeCost = useCurrentStaffRights().special('seeCost');
  return (paise) => (seeCost && paise != null ? formatRupees(paise, 0) : undefined);
}
