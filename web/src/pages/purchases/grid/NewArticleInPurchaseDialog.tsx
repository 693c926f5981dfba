/*
 * Asks for the name, brand, category, size scale and MRP of an article that the shop does not have
 * yet, and turns them into an entry block without rows. Nothing is sent to the server from here:
 * the details travel in the block's `isNew`, and `buildPurchaseLines` puts them into the article's
 * first line that has pairs.
 */
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { sizeLabel } from '#topics/footwear/labels.ts';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { joinParts } from '#ui/format.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { Hint } from '#ui/Hint.tsx';
import { namedOptions, toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { useForm } from '#ui/useForm.ts';
import { newArticleBlock, type PurchaseEntryBlock } from './entryBlocks.ts';

interface Props {
  /** It stays mounted, so that the next article starts with the brand, category and scale of the last. */
  open: boolean;
  onDone: (block: PurchaseEntryBlock) => void;
  onClose: () => void;
}

interface Values {
  name: string;
  brandId: string;
  categoryId: string;
  sizeScaleId: string;
  /**
   * May stay empty, and then goes into the article as 0.
   */
  mrp: number | null;
}

export function NewArticleInPurchaseDialog({ open, onDone, onClose }: Props) {
  const t = useT();
  const masters = useLookupMasters();
  const form = useForm<Values>({ name: '', brandId: '', categoryId: '', sizeScaleId: '', mrp: null });
  const { name, brandId, categoryId, sizeScaleId, mrp } = form.values;
  // Empty until a known scale is chosen, which also keeps the form from being submitted.
  const sizes = masters.scale(sizeScaleId)?.sizes ?? [];

  // The id comes from the form dialog and becomes the block's `articleId`, by which the grid finds
  // the block again. A brand or category left at the dash is passed on as null, not as an empty
  // string.
  function blockOf(id: string): PurchaseEntryBlock {
    const article = {
      id,
      name: name.trim(),
      brandId: brandId || null,
      categoryId: categoryId || null,
      sizeScaleId,
      sizes,
      mrp: mrp ?? 0,
    };
    return newArticleBlock(article, masters.brandName(brandId));
  }

  // Clears just what belongs to one article; brand, category and scale stay for the next.
  function close() {
    form.set({ name: '', mrp: null });
    onClose();
  }

  // Choosing a category also sets the size scale that goes with it. A category without one leaves
  // the chosen scale alone.
  return (
    <FormDialog
      open={open}
      title={t('purchases.newArticle.title')}
      submitLabel={t('common.add')}
      canSubmit={name.trim() !== '' && sizes.length > 0}
      onSubmit={blockOf}
      onSuccess={onDone}
      onClose={close}
    >
      <TextInput autoFocus required label={t('purchases.newArticle.name')} maxLength={120} {...form.field('name')} />
      <FieldGrid>
        <OptionSelect
          label={t('common.brand')}
          options={withEmpty('—', namedOptions(masters.brands))}
          {...form.field('brandId')}
        />
        <OptionSelect
          label={t('common.category')}
          options={withEmpty(
            '—',
            toOptions(
              masters.categories.map(({ id }) => id),
              masters.categoryName,
            ),
          )}
          value={categoryId}
          onChange={(id) => form.set({ categoryId: id, sizeScaleId: masters.category(id)?.sizeScaleId ?? sizeScaleId })}
        />
        <OptionSelect
          required
          amountNext
          label={t('purchases.newArticle.scale')}
          options={toOptions(
            masters.scales.map(({ id }) => id),
            masters.scaleName,
          )}
          helperText={joinParts(...sizes.map(sizeLabel))}
          {...form.field('sizeScaleId')}
        />
        <RupeeField label={t('common.mrp')} {...form.field('mrp')} />
      </FieldGrid>
      <Hint>{t('purchases.newArticle.help')}</Hint>
    </FormDialog>
  );
}
