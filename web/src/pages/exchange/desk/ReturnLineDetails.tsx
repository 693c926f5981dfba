/*
 * Asks why a returned pair comes back and in what condition, with a swap offered between the two
 * questions when the reason is size or colour. Each answer goes up as a change of one field, for
 * the caller to merge.
 */
import { RETURN_CONDITIONS, RETURN_REASONS } from '@mirvo/domain/exchange.ts';
import Stack from '@mui/material/Stack';
import { useT } from '#platform/messages.ts';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { toOptions } from '#ui/options.ts';
import type { ReturnChange } from './pendingExchange.ts';
import { SwapPicker, type SwapProps } from './SwapPicker.tsx';

interface Props extends SwapProps {
  offersSwap: boolean;
  onChange: (change: ReturnChange) => void;
}

/**
 * Everything SwapPicker needs is gathered in swapping and passed through whole; item is only read
 * here. A change to some other reason unmounts the picker without calling onSwap.
 */
export function ReturnLineDetails({ offersSwap, onChange, ...swapping }: Props) {
  const t = useT();
  const { item } = swapping;
  return (
    <Stack spacing={1.5}>
      <ChoiceChips
        label={t('exchange.ret.why')}
        options={toOptions(RETURN_REASONS, (reason) => t(`exchange.reason.${reason}`))}
        value={item.reason}
        onChange={(reason) => onChange({ reason })}
      />
      {offersSwap && (item.reason === 'SIZE' || item.reason === 'COLOUR') && <SwapPicker {...swapping} />}
      <ChoiceChips
        label={t('exchange.ret.condition')}
        options={toOptions(RETURN_CONDITIONS, (condition) => t(`exchange.condition.${condition}`))}
        value={item.condition}
        onChange={(condition) => onChange({ condition })}
      />
    </Stack>
  );
}
