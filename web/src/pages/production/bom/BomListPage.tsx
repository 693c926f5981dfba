/*
 * Lists the footwear articles that have a bill of materials, or those that still need one, and
 * opens the bill of an article picked from either list or from the picker on top. The page loads
 * the existing bills once and gives them to both views: one shows them, the other subtracts them
 * from all articles. Both views lead to the same link by article id, whether or not a bill exists
 * yet.
 */
import type { BomListRow } from '@mirvo/domain/api/production/boms.ts';
import { formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import { useQuery } from '@tanstack/react-query';
import { useNavigate } from 'react-router';
import { useT } from '#platform/messages.ts';
import { ArticlePicker } from '#topics/footwear/ArticlePicker.tsx';
import { useAddressChoice } from '#ui/address.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { joinParts } from '#ui/format.ts';
import { ListCard } from '#ui/ListCard.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { bomListQuery, footwearArticlesQuery } from '../api.ts';
import { ProductionLoaded } from '../kit/failures.tsx';
import { bomLink } from '../kit/links.ts';
import { useProductionRights } from '../kit/rights.ts';

export function BomListPage() {
  const t = useT();
  const navigate = useNavigate();
  // The third argument is the view taken when none is chosen, so the page starts with the articles
  // that have a bill.
  const [view, setView] = useAddressChoice('view', ['with', 'without'], 'with');
  const list = useQuery(bomListQuery);
  return (
    <>
      <PageHeader title={t('production.bom.title')} subtitle={t('production.bom.subtitle')} />
      <ProductionLoaded query={list}>
        {(boms) => (
          <>
            <Box sx={{ maxWidth: 520, mb: 2 }}>
              <ArticlePicker
                kind="FOOTWEAR"
                label={t('production.bom.openFor')}
                onPick={({ id }) => navigate(bomLink(id))}
              />
            </Box>
            <FilterChips
              value={view}
              onChange={setView}
              options={[
                { value: 'with', label: t('production.bom.with'), count: boms.length },
                { value: 'without', label: t('production.bom.without') },
              ]}
            />
            {view === 'with' ? <ArticlesWithBom boms={boms} /> : <ArticlesWithoutBom boms={boms} />}
          </>
        )}
      </ProductionLoaded>
    </>
  );
}

function ArticlesWithBom({ boms }: { boms: BomListRow[] }) {
  const t = useT();
  // Without this right the row gets false in place of cost and margin, and React renders nothing
  // for it. The margin is compared with null rather than tested for truth, so a margin of 0 is
  // still shown.
  const { canSeeProductionCost } = useProductionRights();
  return (
    <ListCard empty={<EmptyState title={t('production.bom.empty')} sub={t('production.bom.emptyHelp')} />}>
      {boms.map(({ articleId, articleNo, name, materials, costPerPair, marginWspBp }) => (
        <ListRow
          key={articleId}
          to={bomLink(articleId)}
          title={joinParts(articleNo, name)}
          sub={t('production.bom.materialsCount', { count: materials })}
          right={canSeeProductionCost && formatRupees(costPerPair)}
          rightSub={
            canSeeProductionCost && (
              <>
                {t('production.bom.perPair')}
                {marginWspBp != null && (
                  <div>{t('production.bom.marginShort', { pct: formatPercent(marginWspBp) })}</div>
                )}
              </>
            )
          }
        />
      ))}
    </ListCard>
  );
}

function ArticlesWithoutBom({ boms }: { boms: BomListRow[] }) {
  const t = useT();
  // The articles are asked for here and not on the page, which is why the chip for this view
  // carries no count.
  const articles = useQuery(footwearArticlesQuery);
  // Holds article ids, since a bill is known by its article. Discontinued articles are dropped as
  // well, so the message for an empty list can appear although some of those have no bill.
  const covered = new Set(boms.map((bom) => bom.articleId));
  // The same element serves every row, as it does not depend on the article.
  const make = <ToneChip tone="accent" label={t('production.bom.make')} />;
  return (
    <ProductionLoaded query={articles}>
      {({ rows }) => (
        <ListCard empty={t('production.bom.allHave')}>
          {rows
            .filter(({ id, status }) => !covered.has(id) && status !== 'DISCONTINUED')
            .map(({ id, articleNo, name, brand }) => (
              <ListRow key={id} to={bomLink(id)} title={joinParts(articleNo, name)} sub={brand} right={make} />
            ))}
        </ListCard>
      )}
    </ProductionLoaded>
  );
}
