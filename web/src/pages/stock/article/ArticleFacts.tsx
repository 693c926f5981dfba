/*
 * Shows the master data of an article as a list of facts, and its photos as one large picture with
 * thumbnails. The facts come from the run's article, with names looked up for its brand, category
 * and supplier. The photos are a separate card, so the page can place the two side by side. Only
 * the number of the chosen photo is held here as state.
 */
import type { ArticleStock } from '@mirvo/domain/api/articles.ts';
import { marginPercent } from '@mirvo/domain/footwear.ts';
import { formatPercent } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import { useState } from 'react';
import { buildUploadUrl } from '#platform/files.ts';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { PhotoThumb } from '#topics/footwear/PhotoThumb.tsx';
import { useSupplierChoices } from '#topics/suppliers/supplierChoices.ts';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { wholeRupees } from '#ui/rupees.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { FOCUS_RING } from '#ui/theme.ts';
import { averageCostHint } from '../prices.ts';
import { useSeesCost } from '../rights.ts';

export function ArticleFacts({ run: { article, lowAt } }: { run: ArticleStock }) {
  const t = useT();
  const seesCost = useSeesCost();
  const { brandName, categoryName } = useLookupMasters();
  // Undefined if no choice has the article's supplier id; the supplier row is then left out.
  const supplier = useSupplierChoices('SUPPLIER').find(({ id }) => id === article.supplierId);
  const {
    gender,
    upper,
    sole,
    fit,
    taxKind,
    mrp,
    wsp,
    cost,
    nextMrp,
    nextMrpFrom,
    season,
    rack,
    warrantyDays,
    lastSoldOn,
    notes,
  } = article;
  // Goes by the article's own sizes, which sets the order and ignores prices of sizes it does not
  // have. With sizes 6, 7 and 8 and only 8 priced at 129900, the result is a single entry for 8,
  // in rupees. Sizes without a price of their own add nothing.
  const sizeMrps = article.sizes.flatMap((size) => {
    const paise = article.sizeMrp?.[size];
    return paise == null ? [] : `${size}: ${wholeRupees(paise)}`;
  });

  // A row that comes out false, null or empty is one to leave out, which is why most rows start
  // with a condition. Brand and category always give a row, with null for a name that is not
  // found. The tax rate is added only for the kind FIXED, the next MRP needs both its price and
  // its date, and the cost needs the right to see it. A warranty of 0 days is still listed, as
  // only null means that none is set.
  return (
    <SectionCard title={t('stock.detail.facts')}>
      <DefinitionList
        rows={[
          [t('footwear.brand'), brandName(article.brandId) || null],
          [t('footwear.category'), categoryName(article.categoryId) || null],
          gender && [t('stock.wizard.gender'), t(`footwear.gender.${gender}`)],
          upper && [t('stock.wizard.upper'), t(`stock.upper.${upper}`)],
          sole && [t('stock.wizard.sole'), sole],
          fit && [t('stock.wizard.fit'), t(`stock.fit.${fit}`)],
          [t('stock.wizard.hsn'), article.hsn],
          [
            t('stock.wizard.taxKind'),
            joinParts(t(`stock.taxKind.${taxKind}`), taxKind === 'FIXED' && formatPercent(article.gstRateBp)),
          ],
          wsp > 0 && [t('stock.wizard.wsp'), wholeRupees(wsp)],
          seesCost && cost
            ? [
                t('stock.wizard.cost'),
                joinParts(
                  wholeRupees(cost),
                  t('stock.detail.margin', { pct: marginPercent(mrp, cost) }),
                  averageCostHint(t, article),
                ),
              ]
            : null,
          sizeMrps.length > 0 && [t('stock.detail.sizeMrp'), joinParts(...sizeMrps)],
          nextMrp != null &&
            nextMrpFrom && [t('stock.detail.nextMrp'), joinParts(wholeRupees(nextMrp), formatDate(nextMrpFrom))],
          season && [t('stock.season'), season],
          rack && [t('stock.rack'), rack],
          supplier && [t('stock.supplier'), supplier.name],
          warrantyDays != null && [t('stock.wizard.warranty'), t('stock.detail.days', { count: warrantyDays })],
          article.isi && [t('stock.wizard.isi'), article.isiLicence ?? t('common.yes')],
          [t('stock.wizard.lowAt'), t('footwear.pairs', { count: lowAt })],
          lastSoldOn && [t('stock.detail.lastSold'), formatDate(lastSoldOn)],
          notes && [t('common.notes'), notes],
        ]}
      />
    </SectionCard>
  );
}

/**
 * A fixed square that fits the whole photo inside, so nothing is cropped and the card keeps its
 * height when another photo is chosen.
 */
const LARGE = {
  display: 'block',
  width: '100%',
  maxWidth: 420,
  aspectRatio: '1',
  objectFit: 'contain',
  borderRadius: 1,
  bgcolor: 'background.default',
};

/**
 * Needs at least one photo: with an empty list the index would be -1. The page sees to that by
 * leaving this card out.
 */
export function ArticlePhotos({ photos }: { photos: string[] }) {
  const t = useT();
  const [chosen, setChosen] = useState(0);
  // The list can get shorter while the page is open. With photo 3 chosen and two photos left, this
  // gives 1, the last one, instead of an index past the end.
  const shown = Math.min(chosen, photos.length - 1);
  return (
    <SectionCard title={t('stock.wizard.photos')}>
      <Box component="img" src={buildUploadUrl(photos[shown])} alt={t('common.photo')} sx={LARGE} />
      {photos.length > 1 && (
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1, mt: 1.5 }}>
          {photos.map((file, index) => (
            <Box key={index} sx={{ borderRadius: '8px', ...(index === shown && FOCUS_RING) }}>
              <PhotoThumb file={file} onClick={() => setChosen(index)} />
            </Box>
          ))}
        </Box>
      )}
    </SectionCard>
  );
}
