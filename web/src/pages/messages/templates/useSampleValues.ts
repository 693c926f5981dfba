/*
 * Supplies the sample texts that fill a message template's placeholders, typed so that each
 * placeholder must have one. Most figures are fixed strings, while worded samples go through the
 * translator on each render.
 */
import type { TemplatePlaceholder } from '@mirvo/domain/messageTemplate.ts';
import { useT } from '#platform/messages.ts';
import { useCurrentShop } from '#platform/shop.ts';

const TEMPLATE_SAMPLE_VALUES = {
  number: 'MF/C1/26-27/0042',
  amount: '₹1,499',
  balance: '₹500',
  dueDate: '15-12-2026',
  size: '7',
  months: '6',
  creditNote: '₹300',
  overdue: '₹12,000',
  asOn: '15-11-2026',
  cartons: '4',
  pairs: '96',
  lrNo: '48213',
  date: '15-11-2026',
  sales: '₹48,500',
  bills: '32',
  cash: '₹21,000',
  link: '',
};

/** What fills the example of a text. The words follow the interface language. */
export function useSampleValues(): Record<TemplatePlaceholder, string> {
  // The shop's name is used as soon as its data is there; until then the app's translated name
  // stands in, so the example never shows a gap for it.
  const t = useT();
  return {
    ...TEMPLATE_SAMPLE_VALUES,
    shop: useCurrentShop().data?.name ?? t('common.appName'),
    name: t('messages.sample.name'),
    item: t('messages.sample.item'),
    child: t('messages.sample.child'),
    status: t('messages.sample.status'),
    brand: t('messages.sample.brand'),
    message: t('messages.sample.message'),
    offer: t('messages.sample.offer'),
    transporter: t('messages.sample.transporter'),
  };
}
