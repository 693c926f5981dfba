import { isWholeMobile, mobileDigits } from '@mirvo/domain/identifiers.ts';
import { LOST_SALE_REASONS, type LostSaleReason } from '@mirvo/domain/lostSales.ts';
import Box from '@mui/material/Box';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { colourLabel } from '#topics/footwear/labels.ts';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { CheckField } from '#ui/CheckField.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PhoneInput } from '#ui/PhoneInput.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { useForm } from '#ui/useForm.ts';
import { postLostSale } from '../api.ts';
import type { LastScan } from '../state/useScanning.ts';

interface Props {
  lastScan: LastScan;
  customer: { name: string; phone?: string | null } | null;
  onNoted: () => void;
  onClose: () => void;
}

/** Notes what a customer wanted and the shop did not have, for the next order and to call them back. */
export function LostSaleDialog({ lastScan, customer, onNoted, onClose }: Props) {
  const t = useT();
  const [reason, setReason] = useState<LostSaleReason>('NO_SIZE');
  const form = useForm({
    what: lastScan.text,
    size: '',
    colour: null as string | null,
    mobile: mobileDigits(customer?.phone ?? ''),
    name: customer?.name ?? '',
    alert: true,
  });
  const { what, size, mobile, name, alert } = form.values;
  const reachable = isWholeMobile(mobile);
  const { articleId, colour: tried } = what === lastScan.text ? lastScan : {};
  // Who misses a colour wants another one than that of the pair they tried.
  const colour = form.values.colour ?? (reason === 'NO_COLOUR' ? undefined : tried);

  const save = (id: string) =>
    postLostSale({
      id,
      articleId,
      articleText: articleId ? undefined : what.trim() || undefined,
      size: size.trim() || undefined,
      colour: colour?.trim() || undefined,
      reason,
      customerPhone: mobile || undefined,
      customerName: name.trim() || undefined,
      wantsAlert: alert && reachable,
    });

  return (
    <FormDialog
      title={t('billing.lost.title')}
      canSubmit={Boolean(what.trim() || size.trim())}
      onSubmit={save}
      success={t('billing.lost.saved')}
      refresh={[['lost-sales']]}
      errorText={billingErrorText}
      onSuccess={onNoted}
      onClose={onClose}
    >
      <Box sx={{ display: 'grid', gridTemplateColumns: 'minmax(0, 1fr) 96px', gap: 2 }}>
        <TextInput label={t('billing.lost.what')} maxLength={120} autoFocus={!lastScan.text} {...form.field('what')} />
        <CapitalsInput
          label={t('common.size')}
          maxLength={10}
          autoFocus={Boolean(lastScan.text)}
          {...form.field('size')}
        />
      </Box>
      <FieldGrid>
        <OptionSelect
          label={t('common.reason')}
          options={toOptions(LOST_SALE_REASONS, (each) => t(`billing.lost.reason.${each}`))}
          value={reason}
          onChange={setReason}
        />
        <TextInput
          label={t('common.colour')}
          maxLength={40}
          {...form.field('colour')}
          value={form.values.colour ?? colourLabel(colour)}
        />
        <PhoneInput mobileOnly label={t('common.mobile')} {...form.field('mobile')} />
        <TextInput label={t('common.name')} maxLength={120} {...form.field('name')} />
      </FieldGrid>
      <CheckField
        label={t('billing.lost.alert')}
        disabled={!reachable}
        {...form.field('alert')}
        value={alert && reachable}
      />
    </FormDialog>
  );
}
