/*
 * Shows one row for each label entry with its number of copies, which can be typed or stepped up
 * and down, and two buttons that set all the rows to one or to zero. It holds no counts itself:
 * changes go out through onChange and come back in `entries`.
 */
import type { PurchaseLabelRow } from '@mirvo/domain/api/purchases.ts';
import AddIcon from '@mui/icons-material/Add';
import RemoveIcon from '@mui/icons-material/Remove';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { describePair } from '#topics/footwear/describePair.ts';
import { IconAction } from '#ui/IconAction.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';

/**
 * A label row along with how many times it is to be printed.
 */
export type CountedLabel = PurchaseLabelRow & { copies: number };

interface Props {
  entries: readonly CountedLabel[];
  /** Gets the changed counts by variant id. */
  onChange: (copies: Record<string, number>) => void;
}

/**
 * Upper limit for one entry, used by the field and again by the clamp in `set`.
 */
const MAX_COPIES = 999;

export function LabelCopies({ entries, onChange }: Props) {
  const t = useT();
  // Sends a count for every entry in a single call, overwriting whatever was typed before.
  const setAll = (copies: number) => onChange(Object.fromEntries(entries.map(({ variantId }) => [variantId, copies])));
  return (
    <Stack spacing={0.5}>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center' }}>
        <Typography variant="subtitle2" sx={{ flexGrow: 1 }}>
          {t('purchases.labels.copies')}
        </Typography>
        <Button size="small" onClick={() => setAll(1)}>
          {t('purchases.labels.oneEach')}
        </Button>
        <Button size="small" onClick={() => setAll(0)}>
          {t('purchases.labels.clear')}
        </Button>
      </Box>
      {entries.map((entry) => {
        // Passes on only this variant's count, so the receiver must merge it with the others. The
        // value is clamped to 0 to 999: the minus button at 0 asks for -1 and gives 0, the plus
        // button at 999 stays at 999, and an emptied field arrives as null and counts as 0.
        const set = (copies: number | null) =>
          onChange({ [entry.variantId]: Math.max(0, Math.min(MAX_COPIES, copies ?? 0)) });
        return (
          <Box key={entry.variantId} sx={{ display: 'flex', alignItems: 'center', gap: 0.5 }}>
            <Box sx={{ flex: 1, minWidth: 0 }}>
              <TwoLines main={describePair(entry)} sub={entry.name} />
            </Box>
            <IconAction label={t('purchases.labels.less')} icon={RemoveIcon} onClick={() => set(entry.copies - 1)} />
            <IntegerField
              aria-label={describePair(entry)}
              max={MAX_COPIES}
              value={entry.copies}
              onChange={set}
              htmlInput={{ style: { textAlign: 'center' } }}
              sx={{ width: 64 }}
            />
            <IconAction label={t('purchases.labels.more')} icon={AddIcon} onClick={() => set(entry.copies + 1)} />
          </Box>
        );
      })}
    </Stack>
  );
}
