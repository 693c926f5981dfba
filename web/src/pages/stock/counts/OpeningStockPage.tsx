import type { VariantRecord } from '@mirvo/domain/api/articles.ts';
import Card from '@mui/material/Card';
import { useRef, useState } from 'react';
import { useSearchParams } from 'react-router';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { useSession } from '#platform/session.ts';
import { tabStorage } from '#platform/storage.ts';
import { ArticlePicker } from '#topics/footwear/ArticlePicker.tsx';
import { LocationSelect } from '#topics/footwear/LocationSelect.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { useStoredChoice } from '#ui/storedChoice.ts';
import { useMaySetStock } from '../rights.ts';
import { OpeningStockCard } from './OpeningStockCard.tsx';

export function OpeningStockPage() {
  const t = useT();
  const allowed = useMaySetStock();
  return (
    <>
      <PageHeader title={t('stock.opening.title')} subtitle={t('stock.opening.sub')} back="/stock" />
      {allowed ? <OpeningStockList /> : <EmptyState title={t('errors.FORBIDDEN')} />}
    </>
  );
}

function OpeningStockList() {
  const t = useT();
  const narrow = useIsNarrowScreen();
  const picker = useRef<HTMLInputElement>(null);
  const masters = useLookupMasters();
  const first = useSearchParams()[0].get('article');
  const [listed, setListed] = useState<{ id: string; scanned?: VariantRecord }[]>(first ? [{ id: first }] : []);
  const articleIds = listed.map(({ id }) => id);
  const staffId = useSession(({ staff }) => staff?.id);
  // Whoever serves a customer meanwhile goes on in the same place.
  const [chosenId, setLocationId] = useStoredChoice(tabStorage, `mirvo.openingStock.place.${staffId}`);
  const locationId = (masters.locations.find(({ id }) => id === chosenId) ?? masters.defaultLocation)?.id;

  return (
    <>
      <FilterBar>
        <ArticlePicker
          label={t('stock.opening.pick')}
          inputRef={picker}
          autoFocus={!narrow && articleIds.length === 0}
          exclude={articleIds}
          onPick={({ id }, scanned) => {
            const isListed = articleIds.includes(id);
            if (!isListed) setListed([{ id, scanned }, ...listed]);
            else if (scanned) setListed(listed.map((one) => (one.id === id ? { id, scanned } : one)));
            return scanned !== undefined || !isListed;
          }}
        />
        <LocationSelect value={locationId} onChange={setLocationId} />
      </FilterBar>
      <ErrorAlert error={masters.error} onRetry={masters.refetch} />
      {articleIds.length === 0 && (
        <Card>
          <EmptyState title={t('stock.opening.empty')} sub={t('stock.opening.emptyHelp')} />
        </Card>
      )}
      {listed.map(({ id, scanned }) => (
        <OpeningStockCard
          key={id}
          articleId={id}
          locationId={locationId}
          scanned={scanned}
          onSaved={() => !narrow && picker.current?.focus()}
          onRemove={() => setListed(listed.filter((other) => other.id !== id))}
        />
      ))}
    </>
  );
}
