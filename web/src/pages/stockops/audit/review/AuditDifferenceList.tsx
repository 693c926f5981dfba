/*
 * Lists the review's rows as cards, one for each article and colour, with a table that sets the
 * books against the count size by size. The cells of a row are indexed by size first, and each
 * table line then looks its value up there. Signs and tones come from the differences as given;
 * nothing is recalculated here.
 */
import type { AuditReview, AuditReviewRow } from '@mirvo/domain/api/stockAudits.ts';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { ColourName } from '#topics/footwear/ColourName.tsx';
import { CardGrid } from '#ui/CardGrid.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { ItemCard, ItemHead, Toned } from '../../kit/cards.tsx';
import { SizeCellsTable, type SizeCell } from '../../kit/SizeCellsTable.tsx';
import { articleTitle, useCostText } from '../../kit/texts.ts';

export function AuditDifferenceList({ rows, actions }: Pick<AuditReview, 'rows'> & { actions?: ReactNode }) {
  const t = useT();
  return (
    <SectionCard title={t('stockops.audit.differences')} actions={actions}>
      {rows.length === 0 && <EmptyState title={t('stockops.audit.noDiff')} />}
      <CardGrid paged columns={{ lg: 2 }}>
        {rows.map((row) => (
          <DifferenceCard key={`${row.articleId}|${row.colour}`} row={row} />
        ))}
      </CardGrid>
    </SectionCard>
  );
}

function diffCell(diff: number | null | undefined): SizeCell {
  // Zero means counted and right, while null or undefined means there is no difference to show.
  // Otherwise 2 becomes "+2" and -3 stays a number that brings its own minus.
  if (!diff) return { text: diff === 0 ? '✓' : '–' };
  return diff > 0 ? { text: `+${diff}`, bold: true, tone: 'LOW' } : { text: diff, bold: true, tone: 'ALERT' };
}

function DifferenceCard({ row }: { row: AuditReviewRow }) {
  const t = useT();
  const costText = useCostText();
  // `aside` adds damaged pairs and seconds, so 1 and 2 show as 3 in one cell. Sizes without a cell
  // get no column, and the others keep the order of `row.sizes`.
  const cells = new Map(row.cells.map((cell) => [cell.size, { ...cell, aside: cell.damaged + cell.seconds }]));
  const asideCell = (aside?: number): SizeCell | undefined => (aside ? { text: aside, tone: 'ALERT' } : undefined);
  return (
    <ItemCard>
      <ItemHead
        title={articleTitle(row)}
        sub={
          <>
            <ColourName colour={row.colour} />
            {row.rack && ` · ${row.rack}`}
          </>
        }
        right={
          <>
            {row.short > 0 && <Toned>{t('stockops.audit.shortN', { count: row.short })}</Toned>}
            {row.excess > 0 && <Toned tone="warning">{t('stockops.audit.excessN', { count: row.excess })}</Toned>}
            {costText(row.value || null)}
          </>
        }
      />
      <SizeCellsTable
        sizes={row.sizes.filter((size) => cells.has(size))}
        rows={[
          { label: t('stockops.audit.books'), cell: (size) => ({ text: cells.get(size)?.expectedNow }) },
          { label: t('stockops.audit.found'), cell: (size) => ({ text: cells.get(size)?.counted ?? '–', bold: true }) },
          { label: t('stockops.audit.diff'), cell: (size) => diffCell(cells.get(size)?.diff) },
          row.cells.some((cell) => cell.damaged + cell.seconds > 0) && {
            label: t('stockops.audit.setAside'),
            // This line exists only when some size has pairs set aside; sizes with none stay blank
            // instead of showing 0.
            cell: (size) => asideCell(cells.get(size)?.aside),
          },
        ]}
      />
    </ItemCard>
  );
}
