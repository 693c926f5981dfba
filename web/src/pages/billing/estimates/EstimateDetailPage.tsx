/*
 * Shows a single estimate, found by the id in the route. The page loads it and hands it, once
 * there, to an inner component, which can therefore count on having the data. That component feeds
 * the cards shared with bills, fitting the estimate's fields to what they expect. An event over
 * the socket refreshes the query, so a change made elsewhere, such as a conversion, shows up on
 * the open page.
 */
import type { Estimate } from '@mirvo/domain/api/invoices.ts';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useRouteId } from '#platform/routes.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { BillingStatusChip } from '#topics/billing/BillingStatusChip.tsx';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { DetailColumns } from '#ui/DetailColumns.tsx';
import { formatDate } from '#ui/format.ts';
import { LinkAlert } from '#ui/LinkAlert.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TitleWithChips } from '#ui/TitleWithChips.tsx';
import { CustomerCard } from '../documents/CustomerCard.tsx';
import { ItemsCard } from '../documents/ItemsCard.tsx';
import { TotalCard } from '../documents/TotalCard.tsx';
import { estimateQuery } from './api.ts';
import { EstimateActions } from './EstimateActions.tsx';

export function EstimateDetailPage() {
  const t = useT();
  // Kept as a value because it serves twice: to load the estimate, and to name the key that the
  // socket event below invalidates.
  const query = estimateQuery(useRouteId());
  const estimate = useQuery(query);
  useInvalidateOnSocketEvents({ 'estimate.changed': [query.queryKey] });
  return (
    <Loaded
      query={estimate}
      errorText={billingErrorText}
      errorHeader={<PageHeader title={t('billing.estimates.title')} back="/estimates" />}
    >
      {(loaded) => <EstimateDetail estimate={loaded} />}
    </Loaded>
  );
}

/**
 * Draws a loaded estimate. The link to its bill needs both the CONVERTED status and an invoice id,
 * as the address is built from that id.
 */
function EstimateDetail({ estimate }: { estimate: Estimate }) {
  const t = useT();
  // Missing for a walk-in. Otherwise only the name and phone are passed on to the customer card,
  // which then has no GSTIN row.
  const { customer } = estimate;
  // An estimate without totals counts as one with GST, since undefined isn't 'NONE'. Only an
  // explicit 'NONE' hides the GST column and the tax rows.
  const withGst = estimate.totals?.taxMode !== 'NONE';
  // Empty isn't the same as null for the total card. With GST on but an amount of 0, the empty
  // list still shows the taxable value and just no tax row; the null passed below for 'NONE' drops
  // both.
  const taxes = estimate.gst > 0 ? [{ label: t('billing.totals.gst'), amount: estimate.gst }] : [];
  return (
    <>
      <PageHeader
        back="/estimates"
        title={
          <TitleWithChips title={estimate.number}>
            <BillingStatusChip status={estimate.status} />
          </TitleWithChips>
        }
        subtitle={formatDate(estimate.date)}
        actions={<EstimateActions estimate={estimate} />}
      />
      {estimate.status === 'CONVERTED' && estimate.invoiceId && (
        <LinkAlert severity="success" to={path`/invoices/${estimate.invoiceId}`}>
          {t('billing.estimates.billed', { number: estimate.invoiceNo })}
        </LinkAlert>
      )}
      <DetailColumns
        aside={
          <>
            <CustomerCard customer={customer && { name: customer.name, phone: customer.phone }} />
            <TotalCard
              sale={estimate}
              deductions={[{ label: t('billing.totals.discount'), amount: estimate.discount }]}
              taxes={withGst ? taxes : null}
            />
            <EstimateFactsCard estimate={estimate} />
          </>
        }
      >
        <ItemsCard
          lines={estimate.lines ?? []}
          pairs={estimate.pairs}
          withGst={withGst}
          note={(line) => line.offerName}
        />
      </DetailColumns>
    </>
  );
}

/**
 * Who made the estimate is listed whatever the value, while the validity date and the notes appear
 * only if they are filled in.
 */
function EstimateFactsCard({ estimate }: { estimate: Estimate }) {
  const t = useT();
  return (
    <SectionCard>
      <DefinitionList
        rows={[
          [t('billing.estimates.madeBy'), estimate.staffName],
          estimate.validTill && [t('billing.estimates.validTill'), formatDate(estimate.validTill)],
          estimate.notes && [t('common.notes'), estimate.notes],
        ]}
      />
    </SectionCard>
  );
}
