/*
 * Shows production failures in the section's own wording. Both the alert and the loading wrapper
 * first test for the code LINE_OFF and put a full panel in place of their usual output; other
 * errors go to the shared components with `productionErrorText`. The panel and the notice about
 * costs need no error, so they can also stand by themselves.
 */
import PrecisionManufacturingIcon from '@mui/icons-material/PrecisionManufacturing';
import Card from '@mui/material/Card';
import type { ComponentProps } from 'react';
import { isApiErrorCode } from '#platform/apiError.ts';
import { errorMessageFrom, useT } from '#platform/messages.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { LineOffNotice } from '#ui/LineOffNotice.tsx';
import { Loaded } from '#ui/Loaded.tsx';

/** Other modules have their own wording for LINE_OFF, NOT_A_KARIGAR and ORDER_EMPTY. */
export const productionErrorText = (error: unknown) => errorMessageFrom('errors_production', error);

const isLineOffError = (error: unknown) => isApiErrorCode(error, 'LINE_OFF');

export function LineOffPanel() {
  const t = useT();
  return (
    <Card sx={{ maxWidth: 520, mx: 'auto', my: 4, textAlign: 'center' }}>
      <PrecisionManufacturingIcon color="primary" sx={{ fontSize: 44, mt: 4, mb: -4 }} />
      <LineOffNotice title={t('production.lineOff.title')} sub={t('production.lineOff.body')} />
    </Card>
  );
}

export function NoCostNotice() {
  const t = useT();
  return <EmptyState title={t('production.noCost.title')} sub={t('production.noCost.body')} />;
}

/** The failure of a read that the screen can do without. */
export function ProductionErrorAlert({ error }: { error: unknown }) {
  return isLineOffError(error) ? <LineOffPanel /> : <ErrorAlert error={error} errorText={productionErrorText} />;
}

export function ProductionLoaded<Data>(props: ComponentProps<typeof Loaded<Data>>) {
  // Only the error is tested, so a line that is off replaces the content even if the query still
  // holds earlier data.
  return isLineOffError(props.query.error) ? <LineOffPanel /> : <Loaded {...props} errorText={productionErrorText} />;
}
