import type { StockSearchHit, StockSearchQuery } from '@mirvo/domain/api/stock.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import type { Gender } from '@mirvo/domain/masters.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { ColourDot } from '#topics/footwear/ColourDot.tsx';
import { colourLabel, sizeLabel } from '#topics/footwear/labels.ts';
import { PhotoThumb } from '#topics/footwear/PhotoThumb.tsx';
import { STOCK_TONES } from '#topics/footwear/stockTones.ts';
import { CardGrid } from '#ui/CardGrid.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { joinParts } from '#ui/format.ts';
import { Loaded } from '#ui/Loaded.tsx';
import { stockSearchQuery } from '../api.ts';
import { ArticleCard, CardLine } from '../ArticleCard.tsx';

const CHIP = {
  ...STOCK_TONES.IN,
  display: 'flex',
  alignItems: 'center',
  gap: 0.75,
  px: 1.25,
  py: 0.5,
  borderRadius: 4,
};

interface Props {
  search: StockSearchQuery;
  notFor: readonly Gender[];
}

export function FoundPairs({ search, notFor }: Props) {
  const t = useT();
  const { categories } = useLookupMasters();
  const { size } = search;
  const query = useQuery(stockSearchQuery(search));
  useInvalidateOnSocketEvents({ 'stock.changed': [['stock', 'search']] });

  function isForOthers({ gender, category, categoryCode }: StockSearchHit): boolean {
    const own = categories.find(({ code, name }) => (categoryCode ? code === categoryCode : name === category));
    const madeFor = gender ?? own?.gender;
    return madeFor != null && notFor.includes(madeFor);
  }

  return (
    <Loaded query={query}>
      {(found) => {
        const hits = found.filter((hit) => !isForOthers(hit));
        const articles = [...Map.groupBy(hits, (hit) => hit.articleId)];
        if (articles.length === 0)
          return (
            <EmptyState
              title={size ? t('stock.find.none', { size }) : t('stock.find.noneAny')}
              sub={t('stock.find.noneHelp')}
            />
          );
        return (
          <>
            <Typography role="status" variant="subtitle2" sx={{ mb: 1 }}>
              {t('stock.find.found', { count: sumOf(hits, (hit) => hit.qty), articles: articles.length })}
            </Typography>
            <CardGrid paged>
              {articles.map(([id, ofArticle]) => (
                <FoundArticle key={id} hits={ofArticle} withSizes={!size} />
              ))}
            </CardGrid>
          </>
        );
      }}
    </Loaded>
  );
}

function FoundArticle({ hits, withSizes }: { hits: StockSearchHit[]; withSizes: boolean }) {
  const t = useT();
  const { categoryLabel, colourHex } = useLookupMasters();
  const [article] = hits;
  if (!article) return null;
  const { brand, category, categoryCode, rack } = article;
  const lowest = Math.min(...hits.map((hit) => hit.mrp));
  const ifDearer = (mrp: number) => mrp > lowest && formatRupees(mrp, 0);
  return (
    <ArticleCard
      article={article}
      photo={<PhotoThumb size={52} file={hits.find((hit) => hit.photo)?.photo} />}
      sub={joinParts(
        brand,
        categoryLabel({ code: categoryCode, name: category ?? '' }),
        rack && t('stock.find.rack', { rack }),
      )}
      figure={formatRupees(lowest, 0)}
    >
      <CardLine>
        {hits.map(({ variantId, colour, hex, size, qty, mrp }) => (
          <Box key={variantId} sx={CHIP}>
            <ColourDot hex={hex ?? colourHex(colour)} size={12} />
            <span>
              {joinParts(colourLabel(colour), withSizes && sizeLabel(size), ifDearer(mrp))} × <b>{qty}</b>
            </span>
          </Box>
        ))}
      </CardLine>
    </ArticleCard>
  );
}
