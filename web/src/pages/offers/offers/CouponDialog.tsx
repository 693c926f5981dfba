/*
 * Creates or edits a coupon that gives a percentage, a fixed amount or an offer. A stored coupon,
 * or the blank defaults, becomes a draft that the form holds; the draft carries an extra mode
 * field saying which of the three benefits is on screen. On saving, the draft is turned back into
 * a request in which only the benefit of the current mode survives. Permissions, deleting and
 * refreshing are left to OfferFormDialog.
 */
import type { Coupon, CouponFields, Offer, SaveCouponRequest } from '@mirvo/domain/api/offers.ts';
import { BP_SCALE } from '@mirvo/domain/gst.ts';
import { useT } from '#platform/messages.ts';
import { readAgain, stillThere } from '#platform/readAgain.ts';
import { capitalsAndDigits } from '#ui/bindings.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { DateField } from '#ui/DateField.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { namedOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PercentField } from '#ui/PercentField.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { SwitchField } from '#ui/SwitchField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { blankToNull } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { couponListQuery, deleteCoupon, saveCoupon } from '../api.ts';
import { OfferFormDialog } from './OfferFormDialog.tsx';

interface CouponDraft extends CouponFields {
  /**
   * Lives only in the form. It is worked out when the draft is made and taken off again before
   * saving.
   */
  mode: 'pct' | 'amt' | 'offer';
}

/**
 * Also the base under a stored coupon: couponDraft spreads the coupon over these, so a key the
 * coupon lacks still gets a value.
 */
const newCouponDraft: CouponFields = {
  code: '',
  name: null,
  offerId: null,
  valueBp: null,
  amount: null,
  minBillValue: null,
  maxDiscount: null,
  stackable: false,
  usageLimit: null,
  perCustomerLimit: null,
  validFrom: null,
  validTo: null,
  active: true,
};

/**
 * Drops id and usedCount, which are not editable fields; the id for saving comes from the coupon
 * prop instead.
 */
function couponDraft(coupon?: Coupon): CouponDraft {
  const { id: _id, usedCount: _usedCount, ...fields } = { ...newCouponDraft, ...coupon };
  // An offer id wins over an amount, and percent is the fallback. A coupon with no offer and an
  // amount of 100 opens as 'amt'; a new one, where both are null, opens as 'pct'.
  return { ...fields, mode: coupon?.offerId ? 'offer' : coupon?.amount ? 'amt' : 'pct' };
}

/**
 * The draft may still hold figures typed under another mode. If 10% was entered and the mode then
 * changed to 'amt', valueBp goes out as null and only the amount is sent. Emptied dates are sent
 * as null, not as blank text.
 */
function couponBody({ mode, ...draft }: CouponDraft): SaveCouponRequest {
  return {
    ...draft,
    name: blankToNull(draft.name ?? ''),
    offerId: mode === 'offer' ? draft.offerId : null,
    valueBp: mode === 'pct' ? draft.valueBp : null,
    amount: mode === 'amt' ? draft.amount : null,
    validFrom: draft.validFrom || null,
    validTo: draft.validTo || null,
  };
}

interface Props {
  coupon?: Coupon;
  offers: readonly Offer[];
  onClose: () => void;
}

/**
 * Without a coupon this is the form for a new one; with it, the code is locked and deleting
 * becomes possible.
 */
export function CouponDialog({ coupon, offers, onClose }: Props) {
  const t = useT();
  const form = useForm(() => couponDraft(coupon));
  const { code, mode } = form.values;
  // The offer choice is disabled while there are no offers, as its select would have nothing to
  // list.
  const modes = (['pct', 'amt', 'offer'] as const).map((value) => ({
    value,
    label: t(`offers.coupon.${value}`),
    disabled: value === 'offer' && offers.length === 0,
  }));

  // Saving needs a code of at least 3 characters. The percent field takes the focus only once a
  // code exists: a new coupon opens in 'pct' mode, and the two fields would otherwise both ask for
  // the cursor. For an existing coupon, source reads the list again, picks the same id and passes
  // it through couponDraft, so the result has the same shape as the form's values.
  return (
    <OfferFormDialog
      title={t(coupon ? 'offers.coupon.edit' : 'offers.coupon.new')}
      maxWidth="xs"
      canSave={code.length >= 3}
      onSave={() => saveCoupon(coupon?.id, couponBody(form.values))}
      source={
        coupon &&
        form.record(async () => couponDraft(stillThere(await readAgain(couponListQuery), ({ id }) => id === coupon.id)))
      }
      removal={coupon && { question: t('offers.coupon.deleteTitle', { code }), run: () => deleteCoupon(coupon.id) }}
      onClose={onClose}
    >
      <CapitalsInput
        code="keep"
        label={t('offers.coupon.code')}
        helperText={t('offers.coupon.codeHelp')}
        required
        autoFocus={!coupon}
        disabled={Boolean(coupon)}
        clean={capitalsAndDigits(30, '_-')}
        {...form.field('code')}
      />
      <TextInput label={t('offers.coupon.name')} maxLength={80} {...form.field('name')} />
      <ChoiceChips options={modes} {...form.field('mode')} />
      {mode === 'pct' && (
        <PercentField
          autoFocus={code !== ''}
          label={t('offers.coupon.pctLabel')}
          max={BP_SCALE}
          {...form.field('valueBp')}
        />
      )}
      {mode === 'amt' && <RupeeField autoFocus label={t('offers.coupon.amtLabel')} {...form.field('amount')} />}
      {mode === 'offer' && (
        <OptionSelect label={t('offers.coupon.offerLabel')} options={namedOptions(offers)} {...form.field('offerId')} />
      )}
      <FieldGrid minWidth={150}>
        <RupeeField label={t('offers.form.minBill')} {...form.field('minBillValue')} />
        <RupeeField label={t('offers.form.maxDiscount')} {...form.field('maxDiscount')} />
        <IntegerField label={t('offers.coupon.limit')} min={1} {...form.field('usageLimit')} />
        <IntegerField label={t('offers.coupon.perCustomer')} min={1} max={1000} {...form.field('perCustomerLimit')} />
        <DateField look="around" label={t('offers.form.start')} clearable {...form.field('validFrom')} />
        <DateField
          look="ahead"
          start={form.values.validFrom}
          label={t('offers.form.end')}
          clearable
          {...form.field('validTo')}
        />
      </FieldGrid>
      <ButtonRow>
        <SwitchField label={t('offers.form.active')} {...form.field('active')} />
        <SwitchField label={t('offers.coupon.stackable')} {...form.field('stackable')} />
      </ButtonRow>
    </OfferFormDialog>
  );
}
