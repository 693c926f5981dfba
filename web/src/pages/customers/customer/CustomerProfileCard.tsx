/*
 * Shows a customer's profile as a list of labelled rows, and swaps itself for CustomerForm while
 * editing. Shop lines decide whether wholesale details appear at all, and staff rights decide who
 * may edit and who may set terms. The referrer is read by a separate query and serves both the row
 * and the form.
 */
import { formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import { INDIAN_STATES } from '@mirvo/domain/states.ts';
import EditOutlinedIcon from '@mui/icons-material/EditOutlined';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShopLines } from '#platform/shop.ts';
import { customerQuery, type CustomerRecord } from '#topics/customers/api.ts';
import { joinTexts } from '#topics/print/format.ts';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { CustomerForm } from './CustomerForm.tsx';

export function CustomerProfileCard({ customer }: { customer: CustomerRecord }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // Counts as off while the shop lines are not known, so the kind and the terms stay hidden until
  // they are.
  const wholesale = useCurrentShopLines()?.wholesale ?? false;
  // The hooks stand above the return for editing because React needs them to run in the same order
  // on each render. Without data the referrer is undefined, and its row is left out.
  const referrer = useQuery(customerQuery(customer.referredById)).data?.customer;
  const [editing, setEditing] = useState(false);
  const { kind, creditLimit, creditDays, discountBp, whatsappOptIn } = customer;
  if (editing) {
    // A retail customer who still has a credit limit counts as a party, and a limit of 0 counts
    // too. This happens after a change from wholesale to retail, since customerChanges then sends
    // no terms.
    const isParty = kind === 'WHOLESALE' || creditLimit != null;
    // Changing an existing party needs the edit right; making someone a party for the first time
    // needs the create right. Without it the form still opens, but with no kind or terms.
    const setsTerms = wholesale && can('wholesale', isParty ? 'edit' : 'create');
    return (
      <CustomerForm customer={customer} referrer={referrer} wholesale={setsTerms} onDone={() => setEditing(false)} />
    );
  }

  const state = INDIAN_STATES.find(({ code }) => code === customer.stateCode)?.label;
  // Uses the saved kind, unlike the form, which follows the kind being chosen.
  const hasTerms = wholesale && kind === 'WHOLESALE';
  // A row whose condition fails becomes a falsy entry in place of a pair. Mobile and address
  // always keep their row and pass null when there is nothing to show. A null credit limit reads
  // as no limit and null credit days as the shop's own days, so neither may be shown as 0.
  return (
    <SectionCard
      title={t('customers.profile.title')}
      actions={
        can('customers', 'edit') && (
          <Button size="small" startIcon={<EditOutlinedIcon />} onClick={() => setEditing(true)}>
            {t('common.edit')}
          </Button>
        )
      }
    >
      <DefinitionList
        rows={[
          wholesale && [t('customers.kind.label'), t(`customers.kind.${kind}`)],
          [t('common.mobile'), joinTexts(', ', customer.phone, customer.altPhone) || null],
          [t('common.address'), joinTexts(', ', customer.address, customer.city, state) || null],
          customer.gstin && [t('customers.profile.gstin'), customer.gstin],
          hasTerms && [
            t('customers.profile.creditLimit'),
            creditLimit == null ? t('customers.profile.noLimit') : formatRupees(creditLimit),
          ],
          hasTerms && [
            t('customers.profile.creditDays'),
            creditDays == null ? t('customers.profile.shopDays') : t('stock.detail.days', { count: creditDays }),
          ],
          hasTerms && discountBp !== 0 && [t('customers.profile.discount'), formatPercent(discountBp)],
          hasTerms && [t('customers.profile.rateBasis'), t(`customers.rateBasis.${customer.rateBasis}`)],
          customer.dob && [t('customers.profile.dob'), formatDate(customer.dob)],
          referrer && [t('customers.profile.referredBy'), joinParts(referrer.name, referrer.phone)],
          [
            t('common.whatsapp'),
            <ToneChip
              key="optIn"
              tone={whatsappOptIn ? 'success' : 'default'}
              label={t(whatsappOptIn ? 'customers.profile.waOn' : 'customers.profile.waOff')}
            />,
          ],
          customer.notes && [t('common.notes'), customer.notes],
        ]}
      />
    </SectionCard>
  );
}
