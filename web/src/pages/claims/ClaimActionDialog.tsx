import type { ComponentProps } from 'react';
import { useT } from '#platform/messages.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { claimErrorText } from './claimError.ts';

/** Settling a claim can move stock and money, give credit and open a repair job. */
const CHANGED_BY_CLAIMS = [
  'claims',
  'repair',
  'daybook',
  'article',
  'articles',
  'stock',
  'customers',
  'suppliers',
  'aftersales',
  'udhaar',
].map((key) => [key]);

export function ClaimActionDialog<Result>(props: ComponentProps<typeof FormDialog<Result>>) {
  const t = useT();
  return (
    <FormDialog {...props} cancelLabel={t('common.cancel')} refresh={CHANGED_BY_CLAIMS} errorText={claimErrorText} />
  );
}
