import type { SetRatio } from '@mirvo/domain/api/masters.ts';
import { expandSetRatio } from '@mirvo/domain/footwear.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Divider from '@mui/material/Divider';
import Popover from '@mui/material/Popover';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { type ReactNode, useState } from 'react';
import { digitsOnly } from '#hands/digits.ts';
import { useT } from '#platform/messages.ts';
import { namedOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { TextInput } from '#ui/TextInput.tsx';

interface Props {
  /** The button of the row whose tools are open. */
  anchor: HTMLElement | undefined;
  title: ReactNode;
  fillRow: boolean;
  ratios: readonly SetRatio[];
  onFill: (pairsOf: (size: string) => number) => void;
  onClose: () => void;
}

export function GridRowTools({ anchor, title, fillRow, ratios, onFill, onClose }: Props) {
  const t = useT();
  const [ratioId, setRatioId] = useState('');
  const ratio = ratios.find(({ id }) => id === ratioId) ?? ratios[0];
  if (!anchor) return null;

  function fill(pairsOf: (size: string) => number) {
    onFill(pairsOf);
    onClose();
  }

  return (
    <Popover
      open
      anchorEl={anchor}
      onClose={onClose}
      anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
      transformOrigin={{ vertical: 'top', horizontal: 'right' }}
    >
      <Stack spacing={1.5} sx={{ width: 340, maxWidth: '100%', p: 2, pb: 1 }}>
        <Typography variant="subtitle2">{title}</Typography>
        {fillRow && (
          <FillField label={t('footwear.grid.fillWith')} least={0} autoFocus onFill={(pairs) => fill(() => pairs)} />
        )}
        {ratio && (
          <>
            <Divider />
            <OptionSelect
              amountNext
              label={t('footwear.grid.setRatio')}
              value={ratio.id}
              onChange={setRatioId}
              options={namedOptions(ratios)}
            />
            <Typography variant="caption" color="textSecondary">
              {ratio.sizes.join(' · ')}
              <br />
              {ratio.pairs.join(' · ')}
            </Typography>
            <FillField
              label={t('footwear.grid.setCount')}
              least={1}
              onFill={(sets) => fill((size) => expandSetRatio(ratio, sets)[size] ?? 0)}
            />
          </>
        )}
        <Divider />
        <Button color="error" onClick={() => fill(() => 0)}>
          {t('footwear.grid.clearRow')}
        </Button>
      </Stack>
    </Popover>
  );
}

interface FillFieldProps {
  label: string;
  least: number;
  autoFocus?: boolean;
  onFill: (count: number) => void;
}

function FillField({ label, least, autoFocus, onFill }: FillFieldProps) {
  const t = useT();
  const [digits, setDigits] = useState('');
  return (
    <Box
      component="form"
      sx={{ display: 'flex', gap: 1 }}
      onSubmit={(event) => {
        event.preventDefault();
        event.stopPropagation();
        onFill(Number(digits));
      }}
    >
      <TextInput
        floatLabel
        label={label}
        inputMode="numeric"
        autoFocus={autoFocus}
        value={digits}
        onChange={(typed) => setDigits(digitsOnly(typed, 4))}
      />
      <Button
        type="submit"
        variant="contained"
        disabled={digits === '' || Number(digits) < least}
        sx={{ flexShrink: 0 }}
      >
        {t('footwear.grid.apply')}
      </Button>
    </Box>
  );
}
