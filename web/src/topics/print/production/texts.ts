/*
 * Puts production quantities, codes and stages into words for the screens and the printed papers.
 * Names are looked up in the interface's messages, not in the language of a paper. Stages take an
 * extra step, because a shop may have renamed them, and the hook at the end binds that lookup to
 * the current shop's list.
 */
import type { ProductionOrder, Stage } from '@mirvo/domain/api/production/orders.ts';
import { formatMilliQty } from '@mirvo/domain/money.ts';
import { DEFAULT_PRODUCTION_STAGES } from '@mirvo/domain/productionStages.ts';
import { t, tOr } from '#platform/messages.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { translateCodeOrUnknown } from '#ui/codeLabels.ts';
import { joinParts } from '#ui/format.ts';

type Milli = number | null | undefined;

export const formatMilli = (milli: Milli) => (milli == null ? '—' : formatMilliQty(milli));

/**
 * An unknown or missing unit gives empty text, and milliQtyText then trims the space left after
 * the number.
 */
export const unitShortName = (unit: string | null | undefined) => tOr(`production.unit.${unit}`, '');

export const milliQtyText = (milli: Milli, unit: string | null | undefined) =>
  milli == null ? '—' : `${formatMilli(milli)} ${unitShortName(unit)}`.trimEnd();

/**
 * The family is fixed once and the code comes with each call, so the text is looked up at the time
 * of use.
 */
const nameOrOther = (family: 'kind' | 'move' | 'ledger') => (code: string) =>
  translateCodeOrUnknown(`production.${family}`, code, `production.${family}.OTHER`);

export const materialKindName = nameOrOther('kind');
export const materialMoveName = nameOrOther('move');
export const karigarLedgerName = nameOrOther('ledger');

export const optionalLabel = (label: string) => `${label} (${t('common.optional')})`;

export const articleTitle = ({ articleNo, articleName }: Pick<ProductionOrder, 'articleNo' | 'articleName'>) =>
  joinParts(articleNo, articleName);

/** A built-in stage follows the interface language until the shop renames it. */
export function stageName(code: string | null | undefined, name?: string): string {
  if (!code) return '';
  const own = name || t('production.stage.other');
  // A stored name equal to the built-in one does not count as renamed and is translated by its
  // code. A stage the shop added has no built-in name to match, so its own name is shown.
  const renamed = name && name !== DEFAULT_PRODUCTION_STAGES.find((stage) => stage.code === code)?.name;
  return renamed ? own : tOr(`production.stage.${code}`, own);
}

export const stageNameIn = (stages: readonly Stage[], code: string | null | undefined) =>
  stageName(code, stages.find((stage) => stage.code === code)?.name);

export const stageOptions = (stages: readonly Stage[]) =>
  stages.map(({ code, name }) => ({ value: code, label: stageName(code, name) }));

export function useShopProductionStages() {
  // Until the shop is loaded the list is empty, and stages are then named from their codes alone.
  const stages = useCurrentShop().data?.settings.productionStages ?? [];
  return { stages, nameOfStage: (code: string | null | undefined) => stageNameIn(stages, code) };
}
