/*
 * Collects what a customer wanted and could not buy, then posts it as a lost sale. All input sits
 * in one form state that starts from `BLANK`. The wanted pair is either picked, which gives a
 * variant id, or described in words, and `noteBody` turns whichever was used into the request.
 * Contact fields appear only once an alert is asked for, and they then decide whether the form can
 * be sent.
 */
import type { LostSaleRequest } from '@mirvo/domain/api/sales.ts';
import { mobileDigits } from '@mirvo/domain/identifiers.ts';
import { LOST_SALE_REASONS, type LostSaleReason } from '@mirvo/domain/lostSales.ts';
import { useT } from '#platform/messages.ts';
import { BrandCategoryFields } from '#topics/footwear/BrandCategoryFilter.tsx';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { CheckField } from '#ui/CheckField.tsx';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { toOptions } from '#ui/options.ts';
import { PhoneInput } from '#ui/PhoneInput.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { unlessBlank } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { WantedPairField, type WantedPair } from '../WantedPairField.tsx';
import { noteLostSale } from './api.ts';

/**
 * Every text field is a plain string where '' means not filled in, ids included, so `noteBody` can
 * pass them all through `unlessBlank`. Only the picked pair uses null for nothing.
 */
interface NoteForm extends Record<
  'articleText' | 'size' | 'colour' | 'brandId' | 'categoryId' | 'phone' | 'name' | 'note',
  string
> {
  pair: WantedPair | null;
  reason: LostSaleReason;
  wantsAlert: boolean;
}

/**
 * 'NO_SIZE' is chosen from the start, so a note has a reason even if the chips are never touched.
 */
const BLANK: NoteForm = {
  pair: null,
  articleText: '',
  size: '',
  colour: '',
  brandId: '',
  categoryId: '',
  reason: 'NO_SIZE',
  wantsAlert: false,
  phone: '',
  name: '',
  note: '',
};

/**
 * A picked pair wins over words. With `pair` set and '8' typed as the size, the body carries
 * `variantId` and no size at all; with `pair` null it carries the described fields instead. The
 * two are never sent together.
 */
function noteBody(id: string, { pair, reason, wantsAlert, ...typed }: NoteForm): LostSaleRequest {
  const described = {
    articleText: unlessBlank(typed.articleText),
    size: unlessBlank(typed.size),
    colour: unlessBlank(typed.colour),
    brandId: unlessBlank(typed.brandId),
    categoryId: unlessBlank(typed.categoryId),
  };
  return {
    id,
    reason,
    wantsAlert,
    note: unlessBlank(typed.note),
    customerName: unlessBlank(typed.name),
    customerPhone: unlessBlank(typed.phone),
    ...(pair ? { variantId: pair.variantId } : described),
  };
}

export function LostSaleNoteDialog({ onClose }: { onClose: () => void }) {
  const t = useT();
  const form = useForm(BLANK);
  const { pair, articleText, size, brandId, categoryId, wantsAlert, phone } = form.values;
  // Colour does not count here: 'Black' alone leaves this false, while 'Black' with size '8' makes
  // it true. The two ids are tested untrimmed because they are chosen rather than typed.
  const isInWords = Boolean(articleText.trim() || size.trim() || brandId || categoryId);

  // Sending needs a pair or a description, and a mobile of exactly ten digits only when the alert
  // is ticked. The dialog supplies the `id` that goes into the body. The key ['lost-sales'] is the
  // common start of the log, summary and size-back keys in api.ts, so one entry stands for all
  // three.
  return (
    <FormDialog
      title={t('crm.lost.add')}
      canSubmit={(pair !== null || isInWords) && (!wantsAlert || mobileDigits(phone).length === 10)}
      onSubmit={(id) => noteLostSale(noteBody(id, form.values))}
      success={t('crm.lost.saved')}
      refresh={[['lost-sales']]}
      onClose={onClose}
    >
      <WantedPairField
        autoFocus
        label={t('crm.lost.pickArticle')}
        inWords={articleText.trim() !== ''}
        {...form.field('pair')}
      >
        <TextInput
          label={t('crm.lost.orText')}
          placeholder={t('crm.lost.textPh')}
          maxLength={120}
          {...form.field('articleText')}
        />
        <FieldGrid minWidth={140}>
          <CapitalsInput label={t('common.size')} maxLength={10} {...form.field('size')} />
          <TextInput label={t('common.colour')} maxLength={40} {...form.field('colour')} />
          <BrandCategoryFields kind="FOOTWEAR" value={{ brandId, categoryId }} onChange={form.set} />
        </FieldGrid>
      </WantedPairField>
      <ChoiceChips
        label={t('crm.lost.why')}
        options={toOptions(LOST_SALE_REASONS, (each) => t(`crm.lostReason.${each}`))}
        {...form.field('reason')}
      />
      <CheckField label={t('crm.lost.wantsAlert')} {...form.field('wantsAlert')} />
      {wantsAlert && (
        <FieldGrid>
          <PhoneInput autoFocus label={t('common.mobile')} required {...form.field('phone')} />
          <TextInput label={t('common.name')} maxLength={120} {...form.field('name')} />
        </FieldGrid>
      )}
      <TextInput label={`${t('common.notes')} (${t('common.optional')})`} maxLength={200} {...form.field('note')} />
    </FormDialog>
  );
}
