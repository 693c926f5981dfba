import type { CartonScan } from '@mirvo/domain/api/wholesale/cartons.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { sizeEntries } from '@mirvo/domain/reports.ts';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import Stack from '@mui/material/Stack';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { pairsText, sizeLabel } from '#topics/footwear/labels.ts';
import { ScanField } from '#topics/footwear/ScanField.tsx';
import { AddButton } from '#ui/AddButton.tsx';
import { AppDialog } from '#ui/AppDialog.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { wholesaleQueries } from '../api.ts';
import { DeleteButton } from '../kit/fields.tsx';
import { articleAndColour, Wrap } from '../kit/text.tsx';
import type { PackedGoods } from './usePackedGoods.ts';

/** The carton may have been scanned with the cursor in an article's sizes, far above. */
const bringIntoView = (message: Element | null) => message?.scrollIntoView({ block: 'nearest' });

export function PackedGoodsCard({ packed }: { packed: PackedGoods }) {
  const t = useT();
  const [choosingLot, setChoosingLot] = useState(false);
  return (
    <SectionCard dense title={t('wholesale.bill.cartonsLots')}>
      <Stack spacing={1.5}>
        <Wrap>
          <ScanField
            label={t('wholesale.carton.scan')}
            placeholder={t('wholesale.carton.scanHint')}
            globalScan={false}
            onCode={packed.addScannedCarton}
            sx={{ maxWidth: 360 }}
          />
          {packed.otherLots.length > 0 && (
            <AddButton label={t('wholesale.lot.add')} variant="outlined" onClick={() => setChoosingLot(true)} />
          )}
        </Wrap>
        {packed.message && (
          <Alert ref={bringIntoView} severity="warning" closeText={t('common.close')} onClose={packed.closeMessage}>
            {packed.message}
          </Alert>
        )}
        {packed.cartons.map((scan) => (
          <CartonRow key={scan.carton.id} scan={scan} packed={packed} />
        ))}
        {packed.lots.map((lot) => {
          const sizes = sizeEntries(lot.sizes).map(([size, pairs]) => `${sizeLabel(size)}×${pairs}`);
          const sub = joinParts(t('wholesale.note.lot'), sizes.join(' '));
          return <PackedRow key={lot.id} goods={lot} sub={sub} onRemove={() => packed.removeLot(lot.id)} />;
        })}
      </Stack>

      {choosingLot && (
        <AppDialog title={t('wholesale.lot.add')} maxWidth="xs" onClose={() => setChoosingLot(false)}>
          <Card>
            {packed.otherLots.map((lot) => (
              <ListRow
                key={lot.id}
                title={joinParts(articleAndColour(lot), pairsText(lot.pairs))}
                sub={joinParts(lot.name, formatRupees(lot.rate), formatDate(lot.date))}
                onClick={() => {
                  packed.addLot(lot);
                  setChoosingLot(false);
                }}
              />
            ))}
          </Card>
        </AppDialog>
      )}
    </SectionCard>
  );
}

/** It may have been scanned for another party, or on another day, so its rate is asked for. */
function CartonRow({ scan: { carton, article, pairs }, packed }: { scan: CartonScan; packed: PackedGoods }) {
  const t = useT();
  const { data } = useQuery({ ...wholesaleQueries.carton(carton.barcode, packed.customerId), staleTime: 30_000 });
  return (
    <PackedRow
      goods={{ articleNo: article.articleNo, colour: carton.colour, pairs, rate: data?.rate }}
      sub={joinParts(t('wholesale.note.carton', { code: carton.barcode }), article.name)}
      onRemove={() => packed.removeCarton(carton.id)}
    />
  );
}

interface RowProps {
  goods: { articleNo: string; colour: string; pairs: number; rate?: number | null };
  sub: string;
  onRemove: () => void;
}

function PackedRow({ goods, sub, onRemove }: RowProps) {
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: 1.5, pt: 1, borderTop: 1, borderColor: 'divider' }}>
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <TwoLines main={<b>{articleAndColour(goods)}</b>} sub={sub} />
      </Box>
      <Box sx={{ textAlign: 'right' }}>
        <TwoLines main={<b>{pairsText(goods.pairs)}</b>} sub={goods.rate != null && `@ ${formatRupees(goods.rate)}`} />
      </Box>
      <DeleteButton onClick={onRemove} />
    </Box>
  );
}
