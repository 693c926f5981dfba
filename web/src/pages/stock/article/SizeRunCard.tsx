/*
 * Shows the article's stock as a grid of colours and sizes and opens a dialog for the size that is
 * tapped. The marking choices live here, above the dialog, which is mounted anew for each size.
 */
import type { ArticleStock } from '@mirvo/domain/api/articles.ts';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { StockGrid } from '#topics/footwear/StockGrid.tsx';
import { Hint } from '#ui/Hint.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { useForm } from '#ui/useForm.ts';
import type { Marking } from './CellFields.tsx';
import { findCell } from './sizeCell.ts';
import { SizeCellDialog } from './SizeCellDialog.tsx';

interface Props {
  run: ArticleStock;
  locationId: string | null;
  onLocation: (locationId: string | null) => void;
}

export function SizeRunCard({ run, locationId, onLocation }: Props) {
  const t = useT();
  // Only the id is kept, and the cell is looked up in the current run on each render. An open
  // dialog therefore gets new figures when the run is refreshed, and goes away if the run no
  // longer holds the size.
  const [variantId, setVariantId] = useState<string | null>(null);
  // Faulty pairs are found in batches, so the last choice is kept from one size to the next.
  const marking = useForm<Marking>({ to: 'DAMAGED', reason: 'SINGLE_SHOE' });
  const size = variantId && findCell(run, variantId);
  return (
    <SectionCard title={t('stock.sizeRun')}>
      <StockGrid
        run={run}
        locationId={locationId}
        onLocation={onLocation}
        onCell={(cell) => setVariantId(cell.variantId ?? null)}
      />
      <Hint variant="caption" sx={{ display: 'block', mt: 1 }}>
        {t('stock.detail.tapHint')}
      </Hint>
      {size && (
        <SizeCellDialog
          article={run.article}
          size={size}
          locationId={locationId}
          marking={marking}
          onClose={() => setVariantId(null)}
        />
      )}
    </SectionCard>
  );
}
