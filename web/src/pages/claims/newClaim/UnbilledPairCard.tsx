/*
 * Edits the part of the claim draft that counts when there is no bill: customer, pair, bill date
 * and price. The pair is either picked or described in words, and a picked one hides the word
 * fields. The picked variant and the bill date also feed a warranty query, whose answer is shown
 * as a chip. All input is written to the shared form, so nothing is lost when the card is
 * unmounted.
 */
import { todayIst } from '@mirvo/domain/dates.ts';
import Stack from '@mui/material/Stack';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { WarrantyChip } from '#topics/claims/ClaimChips.tsx';
import { CustomerPicker } from '#topics/customers/CustomerPicker.tsx';
import { PairChip } from '#topics/footwear/PairChip.tsx';
import { PairPicker } from '#topics/footwear/PairPicker.tsx';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { DateField } from '#ui/DateField.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { Hint } from '#ui/Hint.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import type { Form } from '#ui/useForm.ts';
import { warrantyQuery } from '../api.ts';
import type { ClaimDraft } from './claimDraft.ts';

export function UnbilledPairCard({ form }: { form: Form<ClaimDraft> }) {
  const t = useT();
  // Picking a pair does not erase words typed earlier. Deleting the chip sets pair back to null,
  // and the fields return with their text; until then claimedPair sends the variantId and ignores
  // them.
  const { pair, articleName, billDate } = form.values;
  // Only the data is read, so the chip is simply absent while there is no answer or the query has
  // failed. The warranty is for information and does not hold back saving.
  const warranty = useQuery(warrantyQuery(pair?.variantId, billDate)).data;
  // The date field is keyed by the variant, so picking or removing a pair mounts it anew. With a
  // pair set it then asks for the focus, which leads the user on from the picker; without the key
  // autoFocus would not act again. The date itself stays in the form.
  return (
    <SectionCard title={t('claims.thePair')}>
      <Stack spacing={2}>
        <CustomerPicker autoFocus {...form.field('customer')} />
        {pair ? (
          <ButtonRow>
            <PairChip {...pair} onDelete={() => form.set({ pair: null })} />
            {pair.name}
          </ButtonRow>
        ) : (
          <>
            <PairPicker
              allowOut
              label={t('claims.pickArticle')}
              inWords={articleName.trim() !== ''}
              onPick={(picked) => form.set({ pair: picked })}
            />
            <Hint>{t('claims.orType')}</Hint>
            <TextInput label={t('claims.f.articleName')} maxLength={120} {...form.field('articleName')} />
            <FieldGrid columns={3} minWidth={140}>
              <TextInput label={t('common.brand')} maxLength={60} {...form.field('brand')} />
              <TextInput label={t('common.colour')} maxLength={40} {...form.field('colour')} />
              <CapitalsInput label={t('common.size')} maxLength={10} {...form.field('size')} />
            </FieldGrid>
          </>
        )}
        <FieldGrid minWidth={140}>
          <DateField
            key={pair?.variantId}
            autoFocus={pair !== null}
            look="back"
            clearable
            label={t('claims.f.billDate')}
            max={todayIst()}
            {...form.field('billDate')}
          />
          <RupeeField label={t('claims.f.price')} {...form.field('price')} />
        </FieldGrid>
        {warranty && (
          <div>
            <WarrantyChip warranty={warranty} />
          </div>
        )}
      </Stack>
    </SectionCard>
  );
}
