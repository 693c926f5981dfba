import type { PurchasePricingRow } from '@mirvo/domain/api/purchases.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { purchaseRowKey } from '@mirvo/domain/purchasing.ts';
import DeleteOutlinedIcon from '@mui/icons-material/DeleteOutlined';
import Box from '@mui/material/Box';
import Divider from '@mui/material/Divider';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { memo } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { CheckField } from '#ui/CheckField.tsx';
import { joinParts } from '#ui/format.ts';
import { IconAction } from '#ui/IconAction.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { PriceFigures, PriceWarnings } from '../documents/PriceWarnings.tsx';
import { useCanSeeCost } from '../purchasing.ts';
import type { BillTerms } from './billTerms.ts';
import { ColourAdder } from './ColourAdder.tsx';
import { ColourRowEditor } from './ColourRowEditor.tsx';
import { type PurchaseEntryBlock, rowKeys, totalBlockPairs, withRow } from './entryBlocks.ts';

interface Props {
  block: PurchaseEntryBlock;
  bill?: BillTerms;
  /** Set while this block, or a colour of it, is what was added last. */
  newest?: { colour?: string; size?: string };
  /** The field for the next article stands below it. */
  last: boolean;
  onChange: (block: PurchaseEntryBlock) => void;
  onAddColour: (block: PurchaseEntryBlock, colour: string) => void;
  onRemove: (block: PurchaseEntryBlock) => void;
}

/** What the server worked out for this article. A new answer leaves most articles as they were. */
const termsText = ({ block: { articleId, rows }, bill }: Props) =>
  bill &&
  JSON.stringify([
    bill.tried,
    bill.pricing.get(articleId),
    rows.map(({ colour }) => bill.rowInfos.get(purchaseRowKey(articleId, colour))),
  ]);

/** A bill has up to a hundred of them and changes with every digit, so the callbacks must be `useStable` ones. */
export const BlockCard = memo(PlainBlockCard, (old, now) => {
  const isSameBlock = old.block === now.block && old.newest === now.newest && old.last === now.last;
  return isSameBlock && (old.bill === now.bill || termsText(old) === termsText(now));
});

function PlainBlockCard({ block, bill, newest, last, onChange, onAddColour, onRemove }: Props) {
  const t = useT();
  const seeCost = useCanSeeCost();
  const keys = rowKeys(block);
  const pricing = bill?.pricing.get(block.articleId);
  const title = (
    <>
      {joinParts(block.articleNo || t('purchases.newArticle.tag'), block.name)}
      {block.brand && (
        <Typography component="span" color="textSecondary">
          {' '}
          · {block.brand}
        </Typography>
      )}
    </>
  );
  return (
    <SectionCard
      dense
      title={title}
      actions={
        <IconAction
          label={t('purchases.entry.removeArticle')}
          icon={DeleteOutlinedIcon}
          onClick={() => onRemove(block)}
        />
      }
    >
      <Stack spacing={1.5} divider={<Divider />}>
        {block.rows.map((row, index) => (
          <ColourRowEditor
            key={keys[index]}
            block={block}
            row={row}
            bill={bill}
            autoFocus={newest?.colour === row.colour && newest}
            onChange={(patch) => onChange(withRow(block, row, patch))}
            onRemove={() => onChange({ ...block, rows: block.rows.filter((other) => other !== row) })}
          />
        ))}
        <ColourAdder
          block={block}
          autoFocus={newest !== undefined && block.rows.length === 0}
          onAdd={(colour) => onAddColour(block, colour)}
        />
        {bill && seeCost && totalBlockPairs([block]) > 0 && (
          <Box sx={last ? PRICING_PLACE : undefined}>
            {pricing && <PricingPanel block={block} pricing={pricing} onChange={onChange} />}
          </Box>
        )}
      </Stack>
    </SectionCard>
  );
}

/** These come while the person types, just where the next article was about to be pressed. Nobody reads them sooner. */
const AS_YET_UNSEEN = {
  '@keyframes unseen': { 'from, to': { pointerEvents: 'none' } },
  animation: 'unseen 300ms',
};

/**
 * Room for the figures, a warning and the ticks, which come while the person is on the way to the next article: from the
 * first pair on, and until there is another article.
 */
const PRICING_PLACE = { minHeight: { xs: 188, sm: 106 } };

function PricingPanel({
  block,
  pricing,
  onChange,
}: Pick<Props, 'block' | 'onChange'> & { pricing: PurchasePricingRow }) {
  const t = useT();
  const setsPrices = useCurrentStaffRights().can('stock', 'edit');
  const { mrp, wsp, suggestedMrp, suggestedWsp } = pricing;
  return (
    <Box sx={{ '& label': AS_YET_UNSEEN }}>
      <PriceFigures pricing={pricing} />
      {setsPrices && Boolean(suggestedMrp) && suggestedMrp !== mrp && (
        <CheckField
          label={t('purchases.price.applyMrp', { mrp: formatRupees(suggestedMrp, 0) })}
          value={block.applyMrp}
          onChange={(applyMrp) => onChange({ ...block, applyMrp })}
        />
      )}
      {setsPrices && Boolean(suggestedWsp) && suggestedWsp !== wsp && (
        <CheckField
          label={t('purchases.price.applyWsp', { wsp: formatRupees(suggestedWsp, 0) })}
          value={block.applyWsp}
          onChange={(applyWsp) => onChange({ ...block, applyWsp })}
        />
      )}
      {/* Last: what they push down comes under the hand, and must be no tick. */}
      <PriceWarnings pricing={pricing} />
    </Box>
  );
}
