/*
 * Suggests add-ons for the footwear on the bill. The ids in the cart are reduced to one text,
 * debounced, and used as the key to ask the server; a click hands the chosen add-on to the caller.
 */
import type { AddOn } from '@mirvo/domain/api/sales.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import AddIcon from '@mui/icons-material/Add';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { memo } from 'react';
import { useDebounceValue } from '#platform/debounce.ts';
import { useT } from '#platform/messages.ts';
import type { BillCart } from '#topics/cart/cart.ts';
import { joinParts } from '#ui/format.ts';
import { THEME_COLOURS } from '#ui/theme.ts';
import { addOnsQuery } from './api.ts';
import { type CartStore, useCart } from './state/cartStore.ts';

const MOST_SHOWN = 8;

interface Props {
  store: CartStore;
  onPick: (addOn: AddOn) => void;
}

/**
 * Gives a text and not an array because equal texts compare as equal, so a change elsewhere in the
 * cart yields the same value. Footwear a, socks, footwear b becomes "a,b"; the empty array drops
 * the socks.
 */
const footwearIds = ({ items }: BillCart) =>
  items.flatMap(({ v }) => (v.kind === 'FOOTWEAR' ? v.variantId : [])).join(',');

/** Socks, polish and laces to go with the pairs on the bill. */
export function AddOnSuggestions({ store, onPick }: Props) {
  const onBill = useCart(store, footwearIds);
  const askedFor = useDebounceValue(onBill);
  // The live value hides the strip as soon as the last pair leaves the bill; the debounced one
  // decides what is asked for.
  return onBill && askedFor ? <AddOns variantIds={askedFor} onPick={onPick} /> : null;
}

const AddOns = memo(function AddOns({ variantIds, onPick }: Pick<Props, 'onPick'> & { variantIds: string }) {
  const t = useT();
  // Old suggestions stay while those for a changed bill load, so the strip does not blink away.
  const addOns = useQuery({ ...addOnsQuery(variantIds), placeholderData: keepPreviousData }).data;
  if (!addOns?.length) return null;
  return (
    <Box sx={{ px: 1.5, py: 1, borderRadius: 1, bgcolor: THEME_COLOURS.chipFill }}>
      <Typography variant="subtitle2">{t('billing.addon.title')}</Typography>
      <Box sx={{ display: 'flex', gap: 1, py: 0.5, overflowX: 'auto' }}>
        {addOns.slice(0, MOST_SHOWN).map((addOn) => (
          <Button
            key={addOn.articleId}
            variant="outlined"
            size="small"
            startIcon={<AddIcon />}
            onClick={() => onPick(addOn)}
            sx={{ flexShrink: 0, bgcolor: 'background.paper' }}
          >
            {joinParts(addOn.name, formatRupees(addOn.mrp, 0))}
          </Button>
        ))}
      </Box>
    </Box>
  );
});
