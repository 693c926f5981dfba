import Button from '@mui/material/Button';
import { useState } from 'react';
import { Link, useLocation, useSearchParams } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import type { SavedExchange } from '#topics/offline/saveInvoice.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { useIsWideScreen } from '#ui/screen.ts';
import { DoneStep } from './DoneStep.tsx';
import { FindStep } from './FindStep.tsx';
import { OpenExchange } from './OpenExchange.tsx';
import type { PendingExchange } from './pendingExchange.ts';

type Stage = { at: 'find' } | { at: 'open'; start: PendingExchange } | { at: 'done'; result: SavedExchange };

export function ExchangeDeskPage() {
  const t = useT();
  const wide = useIsWideScreen();
  const [stage, setStage] = useState<Stage>({ at: 'find' });
  const namedBill = useNamedBill();

  function startOver() {
    namedBill.forget();
    setStage({ at: 'find' });
  }

  const isWorking = stage.at !== 'done';
  return (
    <>
      <PageHeader
        title={t('exchange.title')}
        subtitle={wide && isWorking && t('exchange.keys')}
        actions={isWorking && (wide || stage.at === 'find') && <DeskLinks />}
      />
      {stage.at === 'find' && (
        <FindStep invoiceId={namedBill.id} onStart={(start) => setStage({ at: 'open', start })} />
      )}
      {stage.at === 'open' && (
        <OpenExchange start={stage.start} onBooked={(result) => setStage({ at: 'done', result })} onLeave={startOver} />
      )}
      {stage.at === 'done' && <DoneStep result={stage.result} onAnother={startOver} />}
    </>
  );
}

/** The bill named in the address. The router hands out the old address a moment longer, so a forgotten one is marked. */
function useNamedBill() {
  const [params, setParams] = useSearchParams();
  const location = useLocation();
  const [forgotten, setForgotten] = useState<typeof location>();
  return {
    id: location === forgotten ? null : params.get('invoice'),
    forget() {
      setForgotten(location);
      setParams({}, { replace: true });
    },
  };
}

function DeskLinks() {
  const t = useT();
  const { can, isOwner } = useCurrentStaffRights();
  return (
    <>
      <Button variant="outlined" component={Link} to="/exchange/credit-notes">
        {t('exchange.creditNotes')}
      </Button>
      {(isOwner || can('reports')) && (
        <Button variant="outlined" component={Link} to="/exchange/reports">
          {t('exchange.reports')}
        </Button>
      )}
    </>
  );
}
