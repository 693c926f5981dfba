/*
 * Shows one school, taken from the route's id, under three tabs for bookings, demand and setup. A
 * single query loads the school with its shoes and feeds the header and the first and last tabs,
 * while the demand tab runs its own query. One season state is shared by the booking card, the
 * booking list and the demand figures.
 */
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useRouteId } from '#platform/routes.ts';
import { printSchoolOrderSheet } from '#topics/print/slip/schoolOrderSheet.ts';
import { useSlipPrint } from '#topics/print/useSlipPrint.ts';
import { useAddressChoice } from '#ui/address.ts';
import { FilterBar } from '#ui/FilterBar.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { joinParts } from '#ui/format.ts';
import { KeptTab } from '#ui/KeptTab.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { toOptions } from '#ui/options.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { fetchOrderSheet, schoolDemandQuery, schoolQuery } from './api.ts';
import { BookingList } from './BookingList.tsx';
import { DemandView } from './DemandView.tsx';
import { NewBookingCard } from './NewBookingCard.tsx';
import { SeasonField, useSeason } from './schoolFields.tsx';
import { SchoolSetup } from './SchoolSetup.tsx';

/**
 * These words are the tab values kept in the address and also the endings of the message keys, so
 * a rename must reach both. SchoolsPage links here with tab=setup after adding a school.
 */
const TABS = ['bookings', 'demand', 'setup'] as const;

export function SchoolPage() {
  const t = useT();
  const id = useRouteId();
  const view = useQuery(schoolQuery(id));
  const [tab, setTab] = useAddressChoice('tab', TABS, 'bookings');
  // Held above the tabs, so the season survives a switch between them. The booking card gets the
  // text as it stands now, while the lists get the settled value, trimmed and 400 ms behind, which
  // spares them a request for each keystroke.
  const season = useSeason();

  return (
    <Loaded query={view}>
      {({ school, shoes }) => (
        <>
          <PageHeader title={school.name} subtitle={joinParts(school.contactName, school.phone)} back="/schools" />
          <FilterBar>
            <Box sx={{ flexGrow: 1 }}>
              <FilterChips
                dense
                value={tab}
                onChange={setTab}
                options={toOptions(TABS, (each) => t(`crm.schools.tab.${each}`))}
              />
            </Box>
            {tab !== 'setup' && <SeasonField {...season.field} />}
          </FilterBar>
          <KeptTab shown={tab === 'bookings'}>
            <NewBookingCard
              school={school}
              shoes={shoes}
              season={season.field.value}
              onAddShoe={() => setTab('setup')}
            />
            <BookingList school={school} shoes={shoes} season={season.settled} />
          </KeptTab>
          {tab === 'demand' && <SizesNeeded schoolId={id} season={season.settled} />}
          <KeptTab shown={tab === 'setup'}>
            <SchoolSetup school={school} shoes={shoes} />
          </KeptTab>
        </>
      )}
    </Loaded>
  );
}

/**
 * Rendered only while its tab is chosen, so the demand is not queried before someone opens it.
 */
function SizesNeeded({ schoolId, season }: { schoolId: string; season: string }) {
  const t = useT();
  const demand = useQuery(schoolDemandQuery(schoolId, season));
  // Passed on to the printed sheet only; the demand on screen does not depend on it here.
  const withCosts = useCurrentStaffRights().special('seeCost');
  const printSlip = useSlipPrint();
  // The sheet is fetched inside the callback at the time of printing, apart from the demand query,
  // and uses the season that has settled by then. The shop and the language are supplied by
  // printSlip.
  const print = () =>
    printSlip(async (shop, { lang }) =>
      printSchoolOrderSheet(await fetchOrderSheet(schoolId, season), shop, lang, withCosts),
    );
  return (
    <Loaded query={demand}>
      {(loaded) => (
        <DemandView demand={loaded} withClasses>
          <Button variant="outlined" startIcon={<PrintOutlinedIcon />} sx={{ mb: 2 }} onClick={() => void print()}>
            {t('crm.schools.printSheet')}
          </Button>
        </DemandView>
      )}
    </Loaded>
  );
}
