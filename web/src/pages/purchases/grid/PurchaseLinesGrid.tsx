import type { Article, VariantRecord } from '@mirvo/domain/api/articles.ts';
import Box from '@mui/material/Box';
import { useEffect, useEffectEvent, useState } from 'react';
import { flushSync } from 'react-dom';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { fetchArticleRun } from '#topics/footwear/api.ts';
import { ArticlePicker } from '#topics/footwear/ArticlePicker.tsx';
import type { ChosenSupplier } from '#topics/suppliers/SupplierPicker.tsx';
import { AddButton } from '#ui/AddButton.tsx';
import { isSameName } from '#ui/names.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { useStable } from '#ui/useStable.ts';
import type { BillTerms } from './billTerms.ts';
import { BlockCard } from './BlockCard.tsx';
import {
  purchaseBlockFromArticle,
  type PurchaseEntryBlock,
  startRate,
  withBlock,
  withColour,
  withSizes,
} from './entryBlocks.ts';
import { NewArticleInPurchaseDialog } from './NewArticleInPurchaseDialog.tsx';

interface Props {
  blocks: readonly PurchaseEntryBlock[];
  onChange: (blocks: PurchaseEntryBlock[]) => void;
  supplier: ChosenSupplier | null;
  /** Makes it the grid of a supplier's bill. Without it a row has only pairs and an optional rate. */
  bill?: BillTerms;
  /** Puts the cursor into the field for the first article. */
  autoFocus?: boolean;
}

export function PurchaseLinesGrid({ blocks, onChange, supplier, bill, autoFocus }: Props) {
  const t = useT();
  const shop = useCurrentShop().data;
  const { can, special } = useCurrentStaffRights();
  const { brandName, colourHex } = useLookupMasters();
  const [addingArticle, setAddingArticle] = useState(false);
  // What was added last, and so takes the cursor.
  const [newest, setNewest] = useState<{ articleId: string; colour?: string }>();

  function show(block: PurchaseEntryBlock, next: PurchaseEntryBlock[]) {
    setNewest({ articleId: block.articleId, colour: block.rows.at(-1)?.colour });
    onChange(next);
  }

  const addBlock = (block: PurchaseEntryBlock) => show(block, [...blocks, block]);

  const [newArticles, setNewArticles] = useState(0);
  function addNewArticle(block: PurchaseEntryBlock) {
    setNewArticles(newArticles + 1);
    addBlock(block);
  }

  const change = useStable((block: PurchaseEntryBlock) => onChange(withBlock(blocks, block)));
  const remove = useStable((block: PurchaseEntryBlock) => onChange(blocks.filter((other) => other !== block)));
  /** Answers false if the article has a row of that colour already. */
  function addRow(block: PurchaseEntryBlock, colour = '') {
    const changed = withColour(block, colour, colourHex);
    return changed !== block && show(changed, withBlock(blocks, changed));
  }

  /** The pairs that are typed next are for that row, also if it was the last one added. */
  function goTo({ articleId }: PurchaseEntryBlock, colour: string | undefined) {
    flushSync(() => setNewest(undefined));
    setNewest({ articleId, colour });
  }

  const addColour = useStable((block: PurchaseEntryBlock, colour: string) => {
    const row = block.rows.find((one) => isSameName(one.colour, colour.trim()));
    if (!row) return void addRow(block, colour);
    goTo(block, row.colour);
  });

  const takeSizes = useStable((articles: Article[]) => {
    const changed = blocks.map((block) => withSizes(block, articles.find(({ id }) => id === block.articleId) ?? block));
    if (changed.some((block, index) => block !== blocks[index])) onChange(changed);
  });
  /** What was typed earlier may lack a size that its article has got since. */
  const readSizes = useEffectEvent(async () => {
    const saved = blocks.filter((block) => !block.isNew);
    const runs = await Promise.all(saved.map(({ articleId }) => fetchArticleRun(articleId)));
    takeSizes(runs.map(({ article }) => article));
  });
  useEffect(() => void readSizes().catch(() => undefined), []);

  function pick(article: Article, variant?: VariantRecord) {
    const listed = blocks.find(({ articleId }) => articleId === article.id);
    if (listed) {
      const block = withSizes(listed, article);
      if (block === listed) return addRow(block, variant?.colour);
      const changed = withColour(block, variant?.colour ?? '', colourHex);
      onChange(withBlock(blocks, changed));
      return goTo(changed, variant?.colour ?? changed.rows.at(-1)?.colour);
    }
    const rate = startRate(article, special('seeCost'), shop, supplier);
    return addBlock(purchaseBlockFromArticle(article, brandName(article.brandId), rate, variant?.colour));
  }

  return (
    <>
      {blocks.map((block) => (
        <BlockCard
          key={block.articleId}
          block={block}
          bill={bill}
          newest={newest?.articleId === block.articleId ? newest : undefined}
          last={block === blocks.at(-1)}
          onChange={change}
          onAddColour={addColour}
          onRemove={remove}
        />
      ))}
      <SectionCard>
        <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'flex-start', gap: 1 }}>
          <Box sx={{ flex: '1 1 240px' }}>
            <ArticlePicker
              // A new article is mostly one that was sought here in vain.
              key={newArticles}
              autoFocus={autoFocus && newArticles === 0}
              label={t(blocks.length === 0 ? 'purchases.entry.firstArticle' : 'purchases.entry.nextArticle')}
              onPick={pick}
            />
          </Box>
          {bill && can('stock', 'create') && (
            <AddButton
              label={t('purchases.newArticle.button')}
              variant="outlined"
              onClick={() => setAddingArticle(true)}
            />
          )}
        </Box>
      </SectionCard>
      {bill && (
        <NewArticleInPurchaseDialog
          open={addingArticle}
          onDone={addNewArticle}
          onClose={() => setAddingArticle(false)}
        />
      )}
    </>
  );
}
