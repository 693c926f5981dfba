/*
 * Loads one invoice by the id in the route and lays it out as header, banners, items and side
 * cards. InvoiceDetailPage owns the query and its loading and error states; InvoiceDetail runs
 * once there is data and passes the parts of the view down. A cancellation reported over the
 * socket names the same query key, so a bill cancelled elsewhere changes here too. The banner for
 * an exchange makes a second query for the original bill.
 */
import type { InvoicePage, InvoiceView } from '@mirvo/domain/api/invoices.ts';
import Alert from '@mui/material/Alert';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useRouteId } from '#platform/routes.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { BillingStatusChip } from '#topics/billing/BillingStatusChip.tsx';
import { DetailColumns } from '#ui/DetailColumns.tsx';
import { formatDate, formatDateTime, joinParts } from '#ui/format.ts';
import { LinkAlert } from '#ui/LinkAlert.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { TitleWithChips } from '#ui/TitleWithChips.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { CustomerCard } from '../documents/CustomerCard.tsx';
import { invoiceQuery } from './api.ts';
import { InvoiceActions } from './InvoiceActions.tsx';
import { CreditNotesCard, InvoiceFactsCard, InvoiceTotalCard, PaymentsCard } from './InvoiceCards.tsx';
import { InvoiceItems } from './InvoiceItems.tsx';

export function InvoiceDetailPage() {
  const t = useT();
  // Kept in one value so that the fetch and the socket subscription below use the same key; with
  // two different keys the event would miss the data on the page.
  const query = invoiceQuery(useRouteId());
  const view = useQuery(query);
  useInvalidateOnSocketEvents({ 'invoice.cancelled': [query.queryKey] });
  return (
    <Loaded
      query={view}
      errorText={billingErrorText}
      errorHeader={<PageHeader title={t('billing.invoices.title')} back="/invoices" />}
    >
      {(loaded) => <InvoiceDetail {...loaded} />}
    </Loaded>
  );
}

/**
 * Takes the loaded view spread into props, so the fields of InvoiceView are its interface. Each
 * banner is mounted under its own condition, which keeps the exchange query from running for a
 * bill that has no original.
 */
function InvoiceDetail({ invoice, lines, payments, creditNotes }: InvoiceView) {
  const t = useT();
  return (
    <>
      <PageHeader
        back="/invoices"
        title={
          <TitleWithChips title={invoice.number}>
            <BillingStatusChip status={invoice.status} />
            {invoice.offline && <ToneChip label={t('billing.invoices.offline')} />}
          </TitleWithChips>
        }
        subtitle={joinParts(formatDate(invoice.date), t(`billing.kind.${invoice.kind}`))}
        actions={<InvoiceActions invoice={invoice} />}
      />
      {invoice.status === 'CANCELLED' && <CancelledBanner invoice={invoice} />}
      {invoice.originalInvoiceId && <ExchangeBanner originalId={invoice.originalInvoiceId} />}
      <DetailColumns
        aside={
          <>
            <CustomerCard customer={invoice.customer} />
            <InvoiceTotalCard invoice={invoice} />
            <PaymentsCard invoice={invoice} payments={payments} />
            <InvoiceFactsCard invoice={invoice} />
          </>
        }
      >
        <InvoiceItems invoice={invoice} lines={lines} />
        {creditNotes.length > 0 && <CreditNotesCard creditNotes={creditNotes} />}
      </DetailColumns>
    </>
  );
}

/**
 * Mounted for a cancelled bill. The time is formatted only if one is recorded; otherwise the empty
 * value goes to the message as it is.
 */
function CancelledBanner({ invoice }: { invoice: InvoicePage }) {
  const t = useT();
  const when = invoice.cancelledAt && formatDateTime(invoice.cancelledAt);
  return (
    <Alert severity="error" sx={{ mb: 2 }}>
      {t('billing.invoices.cancelledBy', { name: invoice.cancelledByName, when, reason: invoice.cancelReason })}
    </Alert>
  );
}

/**
 * Shows nothing while the original loads or if it cannot be fetched, so a failure here leaves the
 * rest of the page in place. The query is the one the detail page uses, so following the link
 * finds the original already in the cache.
 */
function ExchangeBanner({ originalId }: { originalId: string }) {
  const t = useT();
  const original = useQuery(invoiceQuery(originalId)).data?.invoice;
  if (!original) return null;
  return (
    <LinkAlert severity="info" to={path`/invoices/${originalId}`}>
      {t('billing.invoices.exchangeOf', { number: original.number })}
    </LinkAlert>
  );
}
