/*
 * Shows the articles of a purchase as one card each, with a field below them for the next article.
 * The blocks belong to the parent: every edit, added colour or picked article builds a new list
 * and hands it to `onChange`. This component itself remembers only what was added last, which
 * decides where the cursor goes, and the state of the dialog for new articles. After mounting it
 * also reads the saved articles once more, to take over sizes they have gained.
 */
import type { Article, VariantRecord } from '@mirvo/domain/api/articles.ts';
import Box from '@mui/material/Box';
import { type Ref, useEffect, useEffectEvent, useState } from 'react';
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
  /**
   * One block per article: `articleId` is both the React key and what `withBlock` replaces by.
   */
  blocks: readonly PurchaseEntryBlock[];
  onChange: (blocks: PurchaseEntryBlock[]) => void;
  supplier: ChosenSupplier | null;
  /** Makes it the grid of a supplier's bill. Without it a row has only pairs and an optional rate. */
  bill?: BillTerms;
  /** Puts the cursor into the field for the first article. */
  autoFocus?: boolean;
  articleField?: Ref<HTMLInputElement>;
}

export function PurchaseLinesGrid({ blocks, onChange, supplier, bill, autoFocus, articleField }: Props) {
  const t = useT();
  const shop = useCurrentShop().data;
  const { can, special } = useCurrentStaffRights();
  const { brandName, colourHex } = useLookupMasters();
  const [addingArticle, setAddingArticle] = useState(false);
  // What was added last, and so takes the cursor.
  const [newest, setNewest] = useState<{ articleId: string; colour?: string; size?: string }>();

  /** The pairs that are typed next are for that row, also if it was the last one added. */
  const goTo = ({ articleId, rows }: PurchaseEntryBlock, colour = rows.at(-1)?.colour, size?: string) =>
    setNewest({ articleId, colour, size });

  // With no colour given, `goTo` takes the block's last row. A block without rows has none, and
  // then its `ColourAdder` gets the cursor.
  function addBlock(block: PurchaseEntryBlock, size?: string) {
    goTo(block, undefined, size);
    onChange([...blocks, block]);
  }

  // Serves as the picker's key, so each new article gives a fresh, empty search field. Once it is
  // above 0 the field no longer asks for the cursor, which belongs to the new block.
  const [newArticles, setNewArticles] = useState(0);
  function addNewArticle(block: PurchaseEntryBlock) {
    setNewArticles(newArticles + 1);
    addBlock(block);
  }

  // `BlockCard` ignores its callbacks when it decides whether to render again, so a plain closure
  // could write back an old list and lose edits made in other blocks.
  const change = useStable((block: PurchaseEntryBlock) => onChange(withBlock(blocks, block)));
  const remove = useStable((block: PurchaseEntryBlock) => onChange(blocks.filter((other) => other !== block)));
  const addColour = useStable((block: PurchaseEntryBlock, colour: string) => {
    const changed = withColour(block, colour, colourHex);
    // A blank colour, or one that has a row, gives back the same block. Nothing is changed then,
    // but the cursor still goes to the row.
    if (changed !== block) onChange(withBlock(blocks, changed));
    // Looked up because the row may carry the article's own spelling, and `BlockCard` compares
    // `newest` with it exactly. If none is found, `goTo` falls back to the last row.
    goTo(changed, changed.rows.find((row) => isSameName(row.colour, colour.trim()))?.colour);
  });

  // Called after the requests have come back, when the blocks may have been edited, so it must
  // work on the current list.
  const takeSizes = useStable((articles: Article[]) => {
    // A block whose article was not read is compared with itself and so stays as it is.
    const changed = blocks.map((block) => withSizes(block, articles.find(({ id }) => id === block.articleId) ?? block));
    // `map` makes a new array every time, so the blocks are compared one by one to avoid reporting
    // a change where there is none.
    if (changed.some((block, index) => block !== blocks[index])) onChange(changed);
  });
  /** What was typed earlier may lack a size that its article has got since. */
  const readSizes = useEffectEvent(async () => {
    // A new article exists only in this entry, so there is nothing to read for it.
    const saved = blocks.filter((block) => !block.isNew);
    const runs = await Promise.all(saved.map(({ articleId }) => fetchArticleRun(articleId)));
    takeSizes(runs.map(({ article }) => article));
  });
  // Runs on mounting only. If one request fails, all the answers are dropped and the blocks keep
  // the sizes they had.
  useEffect(() => void readSizes().catch(() => undefined), []);

  function pick(article: Article, variant?: VariantRecord) {
    const listed = blocks.find(({ articleId }) => articleId === article.id);
    if (listed) {
      // An empty colour adds no row, so picking an article without a variant can only bring new
      // sizes.
      const block = withColour(withSizes(listed, article), variant?.colour ?? '', colourHex);
      // A listed article picked again with nothing new. With a variant the cursor still moves, to
      // the row and size that were picked.
      if (block === listed && !variant) return false;
      if (block !== listed) onChange(withBlock(blocks, block));
      return goTo(block, variant?.colour, variant?.size);
    }
    // Null for staff who may not see cost and while the shop has not loaded; the rate is then
    // typed by hand.
    const rate = startRate(article, special('seeCost'), shop, supplier);
    return addBlock(
      purchaseBlockFromArticle(article, brandName(article.brandId), rate, variant?.colour),
      variant?.size,
    );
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
              inputRef={articleField}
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
