/*
 * Draws what a user can do with one cut-size row. A row with a lot shows its pairs and rate, a
 * link to bill it and a button to remove it; a row without one offers a dialog that asks for a
 * rate and creates the lot. The new lot's id travels from the create call through `onMade` into
 * state here, where it opens a second dialog with the same billing link. Making and billing need
 * the create right, removing needs the edit right.
 */
import type { CutSizeRow } from '@mirvo/domain/api/wholesale/cartons.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { SizeRunStrip } from '#topics/footwear/SizeRunStrip.tsx';
import { AppDialog } from '#ui/AppDialog.tsx';
import { joinParts } from '#ui/format.ts';
import { RupeeField } from '#ui/RupeeField.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { wholesaleApi } from '../api.ts';
import { useWholesaleRights } from '../frame/rights.ts';
import { DangerDialog, WholesaleDialog } from '../kit/dialogs.tsx';
import { articleAndColour, Wrap } from '../kit/text.tsx';

/**
 * Marks the sizes whose cut quantity is not zero. With sizes 6, 7, 8 and a cut of 2 pairs in size
 * 7, just 7 is marked, while the strip still gets the whole size list.
 */
export function LeftOverStrip({ row: { sizes, cut } }: { row: CutSizeRow }) {
  return <SizeRunStrip showQty sizes={sizes} stock={cut} mark={sizes.filter((size) => cut[size])} />;
}

/** Makes a lot of an article's left-over pairs, or bills or removes the one that it has. */
export function LotActions({ row }: { row: CutSizeRow }) {
  const t = useT();
  const { create, edit } = useWholesaleRights();
  // One value serves both dialogs, so the sell and remove dialogs can't be open together.
  const [dialog, setDialog] = useState<'sell' | 'remove' | null>(null);
  // Held apart from `dialog` because this dialog follows the sell dialog. The id comes from the
  // create answer, so the billing link needn't wait until the row itself carries the lot.
  const [madeId, setMadeId] = useState<string | null>(null);
  const close = () => setDialog(null);
  const { lot } = row;
  // Gives false without the create right, which React draws as nothing, so neither caller has to
  // check the right again.
  const billButton = (lotId: string) =>
    create && (
      <Button variant="contained" component={Link} to={path`/wholesale/invoices/new?lot=${lotId}`}>
        {t('wholesale.cut.billLot')}
      </Button>
    );

  return (
    <Wrap>
      {lot && (
        <>
          <ToneChip
            tone="info"
            size="medium"
            label={t('wholesale.cut.lotAt', { count: lot.pairs, rate: formatRupees(lot.rate) })}
          />
          {billButton(lot.id)}
          {edit && (
            <Button color="error" onClick={() => setDialog('remove')}>
              {t('wholesale.cut.removeLot')}
            </Button>
          )}
          <DangerDialog
            open={dialog === 'remove'}
            title={t('wholesale.cut.removeLot')}
            body={t('wholesale.cut.removeBody')}
            confirmLabel={t('wholesale.cut.removeLot')}
            onConfirm={() => wholesaleApi.lotRemove(lot.id)}
            success={t('common.saved')}
            onClose={close}
          />
        </>
      )}
      {!lot && row.cutPairs > 0 && create && (
        <Button variant="outlined" onClick={() => setDialog('sell')}>
          {t('wholesale.cut.sellLot')}
        </Button>
      )}
      {dialog === 'sell' && <SellLotDialog row={row} onMade={setMadeId} onClose={close} />}
      {madeId && (
        <AppDialog
          compact
          maxWidth="xs"
          title={t('wholesale.cut.lotMade')}
          onClose={() => setMadeId(null)}
          actions={
            <>
              <Button onClick={() => setMadeId(null)}>{t('common.close')}</Button>
              {billButton(madeId)}
            </>
          }
        >
          <Typography>{t('wholesale.cut.lotMadeBody')}</Typography>
        </AppDialog>
      )}
    </Wrap>
  );
}

interface SellProps {
  row: CutSizeRow;
  onMade: (lotId: string) => void;
  onClose: () => void;
}

/**
 * Mounted only while the sell dialog is open, so a rate typed and then abandoned is gone at the
 * next opening.
 */
function SellLotDialog({ row, onMade, onClose }: SellProps) {
  const t = useT();
  // Null means that no rate is entered. A rate of 0 is different: it shows a lot value of zero,
  // yet `canSubmit` stays false for both. At 250 a pair, 12 cut pairs show a lot value of 3,000.
  const [rate, setRate] = useState<number | null>(null);
  const { articleId, colour, cutPairs, wsp } = row;
  return (
    <WholesaleDialog
      compact
      maxWidth="xs"
      title={t('wholesale.cut.sellLot')}
      submitLabel={t('wholesale.cut.makeLot')}
      canSubmit={Boolean(rate)}
      onSubmit={() => wholesaleApi.lotCreate({ articleId, colour, rate: rate ?? 0 })}
      onSuccess={(lot) => onMade(lot.id)}
      onClose={onClose}
    >
      <b>{joinParts(articleAndColour(row), pairsText(cutPairs))}</b>
      <LeftOverStrip row={row} />
      <RupeeField
        autoFocus
        label={t('wholesale.cut.clearRate')}
        helperText={t('wholesale.cut.rateHelp', { wsp: formatRupees(wsp, 0) })}
        value={rate}
        onChange={setRate}
      />
      {rate !== null && (
        <Typography>
          {t('wholesale.cut.lotValue')}: <b>{formatRupees(rate * cutPairs)}</b>
        </Typography>
      )}
    </WholesaleDialog>
  );
}
