/*
 * Decides how a failed wholesale request is shown. A switched-off line gets a notice of its own,
 * in place of the alert or the loaded content; a few other refusals get wholesale wording, and the
 * rest keep the general message.
 */
import { formatRupees } from '@mirvo/domain/money.ts';
import type { ComponentProps } from 'react';
import { isApiErrorCode } from '#platform/apiError.ts';
import { errorMessage, t, useT } from '#platform/messages.ts';
import { queryClient } from '#platform/queryClient.ts';
import { currentShopQuery } from '#platform/shop.ts';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { LineOffNotice } from '#ui/LineOffNotice.tsx';
import { Loaded } from '#ui/Loaded.tsx';

/** Names the shop's own limit, which the refusal does not tell. */
function panRequiredText(): string | undefined {
  // Reads the cache only and fetches nothing. Before the shop is loaded, or with no limit set,
  // this gives undefined and the caller falls back to the general message.
  const limit = queryClient.getQueryData(currentShopQuery.queryKey)?.settings.panThresholdPaise;
  return limit ? t('wholesale.bill.panRequired', { amount: formatRupees(limit, 0) }) : undefined;
}

export function wholesaleErrorText(error: unknown): string {
  if (isApiErrorCode(error, 'LINE_OFF')) return t('wholesale.lineOff.title');
  // Only a missing right to give credit is reworded here; other forbidden actions keep the general
  // text.
  if (isApiErrorCode(error, 'FORBIDDEN') && error.details?.perm === 'udhaar:create')
    return t('wholesale.pay.noCreditPerm');
  if (isApiErrorCode(error, 'PAN_REQUIRED')) return panRequiredText() ?? errorMessage(error);
  return errorMessage(error);
}

export function WholesaleLineOffNotice() {
  const t = useT();
  return <LineOffNotice title={t('wholesale.lineOff.title')} sub={t('wholesale.lineOff.body')} />;
}

export function WholesaleErrorBox(alert: Pick<ComponentProps<typeof ErrorAlert>, 'error' | 'onRetry'>) {
  if (isApiErrorCode(alert.error, 'LINE_OFF')) return <WholesaleLineOffNotice />;
  return <ErrorAlert {...alert} errorText={wholesaleErrorText} />;
}

/** `Loaded`, for a query that the server refuses once the line has been switched off. */
export function WholesaleLoaded<Data>(props: ComponentProps<typeof Loaded<Data>>) {
  // Only LINE_OFF is taken out; other errors, and the wait for data, are left to `Loaded`.
  return isApiErrorCode(props.query.error, 'LINE_OFF') ? <WholesaleLineOffNotice /> : <Loaded {...props} />;
}
