import type { WipOrder } from '@mirvo/domain/api/production/orders.ts';
import { formatCount } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import CardActionArea from '@mui/material/CardActionArea';
import Stack from '@mui/material/Stack';
import { useQuery } from '@tanstack/react-query';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { stageName } from '#topics/print/production/texts.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { THEME_COLOURS, WIDE_SCRIPT } from '#ui/theme.ts';
import { Verdict } from '#ui/Verdict.tsx';
import { wipQuery } from '../api.ts';
import { ProductionLoaded } from '../kit/failures.tsx';
import { orderLink } from '../kit/links.ts';

export function WipBoard() {
  const t = useT();
  const wip = useQuery(wipQuery);
  return (
    <ProductionLoaded query={wip}>
      {({ notStarted, stages, orders }) =>
        orders.length === 0 ? (
          <EmptyState title={t('production.wip.empty')} sub={t('production.wip.emptyHelp')} />
        ) : (
          <>
            <Hint>{t('production.wip.help')}</Hint>
            <Box tabIndex={0} sx={{ display: 'flex', gap: 1.5, overflowX: 'auto', mt: 1.5, pb: 1 }}>
              <BoardColumn
                name={t('production.wip.notStarted')}
                total={notStarted}
                orders={orders}
                pairsOf={(order) => order.notStarted}
              />
              {stages.map(({ code, name, at }, index) => (
                <BoardColumn
                  key={code}
                  name={
                    index < stages.length - 1
                      ? stageName(code, name)
                      : t('production.wip.afterLast', { stage: stageName(code, name) })
                  }
                  total={at}
                  orders={orders}
                  pairsOf={(order) => order.stages.find((stage) => stage.code === code)?.at ?? 0}
                />
              ))}
            </Box>
          </>
        )
      }
    </ProductionLoaded>
  );
}

interface ColumnProps {
  name: string;
  total: number;
  orders: WipOrder[];
  pairsOf: (order: WipOrder) => number;
}

const ENDS = { display: 'flex', justifyContent: 'space-between', gap: 1, '& > :last-child': { flexShrink: 0 } };

function BoardColumn({ name, total, orders, pairsOf }: ColumnProps) {
  const t = useT();
  const lying = orders.filter((order) => pairsOf(order) > 0);
  return (
    <Stack
      component="section"
      aria-label={name}
      spacing={1}
      sx={{
        flex: '0 0 216px',
        [`&${WIDE_SCRIPT}`]: { flexBasis: 248 },
        p: 1.25,
        borderRadius: 1,
        bgcolor: THEME_COLOURS.tableHead,
        overflowWrap: 'anywhere',
      }}
    >
      <Box sx={{ ...ENDS, fontWeight: 700 }}>
        <span>{name}</span>
        <span>{formatCount(total)}</span>
      </Box>
      {lying.length === 0 && <Hint>{t('production.wip.none')}</Hint>}
      {lying.map((order) => (
        <BoardCard key={order.orderId} order={order} pairs={pairsOf(order)} />
      ))}
    </Stack>
  );
}

function BoardCard({ order, pairs }: { order: WipOrder; pairs: number }) {
  const t = useT();
  const date = formatDate(order.plannedEnd);
  return (
    <Card>
      <CardActionArea component={Link} to={orderLink(order.orderId)} sx={{ p: 1.25, minHeight: 64, fontSize: 14 }}>
        <Box sx={ENDS}>
          <b>{order.articleNo}</b>
          <span>{pairsText(pairs)}</span>
        </Box>
        <Hint>{joinParts(order.number, order.articleName)}</Hint>
        {order.plannedEnd && (
          <Hint>
            {order.late ? (
              <Verdict bad>{t('production.wip.late', { date })}</Verdict>
            ) : (
              t('production.wip.due', { date })
            )}
          </Hint>
        )}
      </CardActionArea>
    </Card>
  );
}
