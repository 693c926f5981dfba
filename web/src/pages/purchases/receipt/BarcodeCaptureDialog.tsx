/*
 * Lets staff attach the maker's barcodes to the colours and sizes of a purchase being entered. A
 * card shows how many codes are held and opens a dialog, where each scan is stored for the chosen
 * size and the choice moves on to one without a code. The codes live in the caller's blocks, not
 * here: each change builds new blocks and passes them to onChange, and the lists are worked out
 * again from the props that come back. The dialog's own state is just the choice and the warning
 * about a repeated code.
 */
import { purchaseRowKey } from '@mirvo/domain/purchasing.ts';
import CheckIcon from '@mui/icons-material/Check';
import DeleteOutlinedIcon from '@mui/icons-material/DeleteOutlined';
import QrCodeScannerIcon from '@mui/icons-material/QrCodeScanner';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useEffect, useRef, useState } from 'react';
import { useT } from '#platform/messages.ts';
import { colourLabel, sizeLabel } from '#topics/footwear/labels.ts';
import { ScanField } from '#topics/footwear/ScanField.tsx';
import { AppDialog } from '#ui/AppDialog.tsx';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { IconAction } from '#ui/IconAction.tsx';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { type PurchaseEntryBlock, totalBlockPairs, withBlock, withRow } from '../grid/entryBlocks.ts';

interface Props {
  blocks: readonly PurchaseEntryBlock[];
  onChange: (blocks: PurchaseEntryBlock[]) => void;
}

const MIN_CODE_LENGTH = 3;
const MAX_CODE_LENGTH = 40;

/** The colour rows, each with the sizes that have pairs. */
function entriesOf(blocks: Props['blocks']) {
  // A size counts when it has paid or free pairs. A row with 2 pairs in size 7 and 1 free in size
  // 8 gives both; a row without pairs stays in the result with an empty list, and the dialog
  // filters it out later.
  return blocks.flatMap((block) =>
    block.rows.map((row) => ({
      block,
      row,
      value: purchaseRowKey(block.articleId, row.colour),
      label: joinParts(block.articleNo || block.name, colourLabel(row.colour)),
      sizes: block.sizes.filter((size) => row.qty[size] || row.free[size]),
    })),
  );
}
type Entry = ReturnType<typeof entriesOf>[number];

/**
 * Flattens the barcodes of each row, including codes on sizes that no longer have pairs.
 */
const codesOf = (entries: readonly Entry[]) =>
  entries.flatMap((entry) => Object.entries(entry.row.barcodes).map(([size, code]) => ({ entry, size, code })));

/**
 * The scan button stays disabled while the blocks hold no pairs, as there is then no size to give
 * a code to.
 */
export function MakerBarcodesCard({ blocks, onChange }: Props) {
  const t = useT();
  const [scanning, setScanning] = useState(false);
  const count = codesOf(entriesOf(blocks)).length;
  const scan = (
    <Button
      variant="outlined"
      startIcon={<QrCodeScannerIcon />}
      disabled={totalBlockPairs(blocks) === 0}
      onClick={() => setScanning(true)}
    >
      {t('purchases.barcodes.button')}
    </Button>
  );
  return (
    <SectionCard title={t('purchases.barcodes.title')} actions={scan}>
      <Hint>{count > 0 ? t('purchases.barcodes.count', { count }) : t('purchases.barcodes.optional')}</Hint>
      {scanning && <BarcodeCaptureDialog blocks={blocks} onChange={onChange} onClose={() => setScanning(false)} />}
    </SectionCard>
  );
}

function BarcodeCaptureDialog({ blocks, onChange, onClose }: Props & { onClose: () => void }) {
  const t = useT();
  // Only a wish: entry and size below are looked up in the current blocks, with fallbacks, so a
  // choice that no longer exists does no harm.
  const [picked, setPicked] = useState<{ entry?: string; size?: string }>({});
  const [repeated, setRepeated] = useState(false);
  const scanField = useRef<HTMLInputElement>(null);

  const all = entriesOf(blocks);
  // Taken from all rows and not just from those with pairs, so a code left on a size whose pairs
  // were removed still counts as held and can be deleted from the list.
  const codes = codesOf(all);
  const entries = all.filter(({ sizes }) => sizes.length > 0);
  const entry = entries.find(({ value }) => value === picked.entry) ?? entries[0];
  const uncoded = entry?.sizes.filter((one) => !entry.row.barcodes[one]) ?? [];
  // The picked size wins if the row still has it, then the first size without a code, then the
  // first size. With sizes 6, 7 and 8, a code on 6 and nothing picked, this gives 7. The empty
  // string is left for when there is no entry.
  const size = entry?.sizes.find((one) => one === picked.size) ?? uncoded[0] ?? entry?.sizes[0] ?? '';

  // A code may be typed too, so its field takes the cursor back after every other action.
  useEffect(() => scanField.current?.focus(), [picked, codes.length, repeated]);

  // Replaces the row's whole set of barcodes, so callers must pass the codes to keep along with
  // the new one.
  const setCodes = ({ block, row }: Entry, barcodes: Record<string, string>) =>
    onChange(withBlock(blocks, withRow(block, row, { barcodes })));

  function capture(scanned: string) {
    // The cut comes before the checks, so the text compared with other codes is the text that
    // would be stored.
    const code = scanned.slice(0, MAX_CODE_LENGTH);
    if (!entry || code.length < MIN_CODE_LENGTH) return;
    // A code may belong to one colour and size only. Scanning it again for the size that already
    // holds it isn't a repeat. Comparing entries by identity works because codes and entries come
    // from the same array of this render.
    const taken = codes.some((held) => held.code === code && (held.entry !== entry || held.size !== size));
    setRepeated(taken);
    // Leaves the choice as it was, so the next scan is for the same size.
    if (taken) return;
    setCodes(entry, { ...entry.row.barcodes, [size]: code });
    // uncoded dates from before this scan, so the size just filled must be skipped. With 6, 7 and
    // 8 all empty, a scan for 7 moves on to 6, the first still empty, not to 8. When no other is
    // left, the choice stays where it is. Naming the entry keeps the same colour row selected.
    setPicked({ entry: entry.value, size: uncoded.find((other) => other !== size) ?? size });
  }

  // Works on the entry the code is listed under, which need not be the one chosen for scanning.
  function remove(from: Entry, size: string) {
    setCodes(from, Object.fromEntries(Object.entries(from.row.barcodes).filter(([other]) => other !== size)));
  }

  return (
    <AppDialog
      title={t('purchases.barcodes.title')}
      onClose={onClose}
      actions={
        <Button variant="contained" onClick={onClose}>
          {t('common.done')}
        </Button>
      }
    >
      <Hint>{t(entry ? 'purchases.barcodes.help' : 'purchases.barcodes.empty')}</Hint>
      {entry && (
        <>
          <OptionSelect
            label={t('purchases.barcodes.for')}
            options={entries}
            value={entry.value}
            onChange={(value) => setPicked({ entry: value })}
          />
          <ChoiceChips
            aria-label={t('common.size')}
            options={entry.sizes.map((one) => ({
              value: one,
              label: sizeLabel(one),
              icon: entry.row.barcodes[one] ? <CheckIcon /> : undefined,
            }))}
            value={size}
            onChange={(one) => setPicked({ entry: entry.value, size: one })}
          />
          <ScanField
            autoFocus
            inputRef={scanField}
            label={t('purchases.barcodes.scan', { size: sizeLabel(size) })}
            onCode={capture}
          />
          {repeated && (
            <Alert severity="warning" closeText={t('common.close')} onClose={() => setRepeated(false)}>
              {t('purchases.barcodes.dup')}
            </Alert>
          )}
          <div>
            {codes.map((held) => (
              <Box
                key={held.entry.value + held.size}
                sx={{ display: 'flex', alignItems: 'center', gap: 1, overflowWrap: 'anywhere' }}
              >
                <Typography variant="body2" sx={{ flexGrow: 1 }}>
                  {held.entry.label} · <b>{sizeLabel(held.size)}</b>
                </Typography>
                <Hint>{held.code}</Hint>
                <IconAction
                  label={t('common.delete')}
                  icon={DeleteOutlinedIcon}
                  onClick={() => remove(held.entry, held.size)}
                />
              </Box>
            ))}
          </div>
        </>
      )}
    </AppDialog>
  );
}
