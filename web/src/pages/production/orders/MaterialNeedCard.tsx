/*
 * Works out how much material the pairs being planned need, from the article's bill of materials,
 * and sets it against what is in store. The need is a map from material id to quantity, recomputed
 * on every render, so it follows the pairs as they are typed. Names, units and stock come from the
 * materials in use, and from a second list when the bill names a material missing there.
 */
import type { Bom } from '@mirvo/domain/api/production/boms.ts';
import type { RawMaterial } from '@mirvo/domain/api/production/materials.ts';
import { type PairCell, sumMaterialNeed } from '@mirvo/domain/production.ts';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { Hint } from '#ui/Hint.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { materialListQuery, productionMaterialsQuery } from '../api.ts';
import { materialColumn, qtyColumn, shortColumn } from '../kit/columns.tsx';
import { ProductionLoaded } from '../kit/failures.tsx';
import { bomLink } from '../kit/links.ts';

interface Props {
  articleId: string;
  /**
   * Null and undefined are treated alike: no need is worked out, and a warning with a link to make
   * a bill is shown.
   */
  bom: Bom | null | undefined;
  cells: PairCell[];
}

export function MaterialNeedCard({ articleId, bom, cells }: Props) {
  const t = useT();
  const need = sumMaterialNeed(bom?.lines ?? [], cells);
  // Stays false until the first list has loaded, because the optional call then gives undefined
  // and not true. Otherwise every material would look missing and the second list would be fetched
  // for nothing.
  const inUse = useQuery(productionMaterialsQuery);
  // A bill of materials may name one that has since gone out of use, and so is in another list.
  const namesOthers = [...need.keys()].some((id) => inUse.data?.every((material) => material.id !== id));
  // Fetched only when some needed material is absent from the first list. The table waits for it
  // in that case, since a material without its record would show as having no stock.
  const notInUse = useQuery({ ...materialListQuery(true), enabled: namesOthers });
  return (
    <SectionCard title={t('production.orders.materialNeed')}>
      {!bom && (
        <Alert severity="warning" action={<MakeBomButton articleId={articleId} />}>
          {t('production.orders.noBomHelp')}
        </Alert>
      )}
      {bom && cells.length === 0 && <Hint>{t('production.orders.needHelp')}</Hint>}
      {bom && cells.length > 0 && (
        <ProductionLoaded query={inUse}>
          {(store) =>
            namesOthers ? (
              <ProductionLoaded query={notInUse}>
                {(others) => <NeedTable need={need} store={[...store, ...others]} />}
              </ProductionLoaded>
            ) : (
              <NeedTable need={need} store={store} />
            )
          }
        </ProductionLoaded>
      )}
    </SectionCard>
  );
}

export function MakeBomButton({ articleId }: { articleId: string }) {
  const t = useT();
  return (
    <Button color="inherit" size="small" component={Link} to={bomLink(articleId)}>
      {t('production.bom.make')}
    </Button>
  );
}

/**
 * Expects a store list that covers the needed materials. Materials whose need comes to zero get no
 * row.
 */
function NeedTable({ need, store }: { need: Map<string, number>; store: RawMaterial[] }) {
  const t = useT();
  const rows = [...need]
    .filter(([, needMilli]) => needMilli > 0)
    .map(([materialId, needMilli]) => {
      // A material found in neither list gets an empty name and zero stock, so its whole need
      // counts as short.
      const { name = '', unit, qtyMilli = 0 } = store.find(({ id }) => id === materialId) ?? {};
      // With 2500 needed and 1800 in store the shortage is 700; with 3000 in store it is 0, never
      // negative.
      return { name, unit, needMilli, qtyMilli, shortMilli: Math.max(0, needMilli - qtyMilli) };
    });
  // Counts materials that are short, not the amount missing; one is enough to turn the alert from
  // success to error.
  const count = rows.filter((row) => row.shortMilli > 0).length;
  return (
    <>
      <Alert severity={count > 0 ? 'error' : 'success'} sx={{ mb: 1.5 }}>
        {t(count > 0 ? 'production.orders.shortAlert' : 'production.orders.enoughAlert', { count })}
      </Alert>
      <DataTable<(typeof rows)[number]>
        bare
        rows={rows}
        columns={[
          materialColumn(),
          qtyColumn(t('production.req.needed'), (row) => row.needMilli),
          qtyColumn(t('production.req.inStore'), (row) => row.qtyMilli),
          shortColumn(),
        ]}
      />
    </>
  );
}
