import { formatRupees } from '@mirvo/domain/money.ts';

export const wholeRupees = (paise: number) => formatRupees(paise, 0);

/** Whole rupees, with the paise only when there are some: 50 paise must not read as a rupee. */
export const exactRupees = (paise: number) => formatRupees(paise, paise % 100 === 0 ? 0 : 2);
