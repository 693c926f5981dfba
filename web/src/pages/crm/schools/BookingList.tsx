/*
 * Lists a school's bookings for one season, with filters, and lets staff who may edit customers
 * deliver or cancel them. The filter form and the season from the props together form the query.
 * Single bookings are handled in their own row, while delivering many goes through a confirm
 * dialog and then posts one booking after another. Only bookings still in the BOOKED state can be
 * acted on.
 */
import type { SchoolBooking, SchoolShoe, SchoolView } from '@mirvo/domain/api/schools.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import DeleteOutlinedIcon from '@mui/icons-material/DeleteOutlined';
import DoneAllIcon from '@mui/icons-material/DoneAll';
import Button from '@mui/material/Button';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { colourLabel, namedSize } from '#topics/footwear/labels.ts';
import { SettleDialog } from '#topics/payments/SettleDialog.tsx';
import { ActionRow } from '#ui/ActionRow.tsx';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { IconAction } from '#ui/IconAction.tsx';
import { ListCard } from '#ui/ListCard.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { SearchBox } from '#ui/SearchBox.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import {
  BOOKING_QUERIES,
  bookingsQuery,
  cancelBooking,
  deliverBooking,
  fetchBookings,
  SCHOOL_QUERIES,
  type BookingFilter,
} from './api.ts';
import { schoolShoeText } from './schoolFields.tsx';

/**
 * Has no entry for BOOKED; the row looks a tone up only after ruling that status out.
 */
const STATUS_TONES = { DELIVERED: 'success', CANCELLED: 'error' } as const;

export function BookingList({ school, shoes, season }: SchoolView & { season: string }) {
  const t = useT();
  const queryClient = useQueryClient();
  const mayEdit = useCurrentStaffRights().can('customers', 'edit');
  // Starts on open bookings, the ones still to be handed over. The season is left out of the form
  // because the parent owns it, and it is merged in below so that a new season changes the query
  // at once.
  const form = useForm<Omit<BookingFilter, 'season'>>({ status: 'BOOKED', className: '', q: '' });
  const filter = { ...form.values, season };
  const list = useQuery(bookingsQuery(school.id, filter));
  // Null means no dialog. Otherwise it holds the ids as they were when the button was pressed, so
  // the number being confirmed does not shift if the list reloads behind the dialog.
  const [toDeliver, setToDeliver] = useState<string[] | null>(null);
  // Empty until the list has loaded, which also keeps the button for delivering all hidden until
  // then.
  const booked = list.data?.filter(({ status }) => status === 'BOOKED') ?? [];

  /** Asks afresh which are still booked, so that a second try goes on where a failure stopped the first. */
  async function deliverAll(ids: string[]) {
    // Bookings are posted one at a time, and the first failure stops the loop. With 30 ids and a
    // failure on the 12th, 11 are delivered; confirming again fetches what is still booked and
    // carries on with the remaining 19. The `includes` test leaves out bookings added since the
    // dialog opened, as nobody confirmed those.
    try {
      for (const { id } of await fetchBookings(school.id, { ...filter, status: 'BOOKED' }))
        if (ids.includes(id)) await deliverBooking(id);
    } finally {
      // In `finally` because a failed run may have delivered some bookings already, and the lists
      // must show that. It is not awaited, so the dialog does not wait for the reload.
      void queryClient.invalidateQueries({ queryKey: ['schools'] });
    }
  }

  // The button for delivering all needs at least two open bookings, since a single one has its own
  // button in the row, and it shows only under the BOOKED filter, where the list matches what
  // would be delivered. A booking whose shoe is not among `shoes` still gets a row, with `shoe`
  // undefined.
  return (
    <>
      <FilterBar>
        <FilterChips
          dense
          options={toOptions(['BOOKED', 'DELIVERED', 'ALL'] as const, (each) =>
            t(each === 'ALL' ? 'common.all' : `crm.bookingStatus.${each}`),
          )}
          {...form.field('status')}
        />
        <OptionSelect
          label={t('crm.schools.class')}
          options={withEmpty(t('common.all'), toOptions(school.classes, String))}
          {...form.field('className')}
        />
        <SearchBox label={t('common.search')} placeholder={t('crm.schools.searchPh')} {...form.field('q')} />
        {mayEdit && filter.status === 'BOOKED' && booked.length > 1 && (
          <Button
            variant="outlined"
            startIcon={<DoneAllIcon />}
            onClick={() => setToDeliver(booked.map(({ id }) => id))}
          >
            {t('crm.schools.deliverAll', { count: booked.length })}
          </Button>
        )}
      </FilterBar>
      <Loaded query={list}>
        {(bookings) => (
          <ListCard empty={t('crm.schools.noBookings')}>
            {bookings.map((booking) => (
              <BookingRow
                key={booking.id}
                booking={booking}
                shoe={shoes.find(({ id }) => id === booking.schoolShoeId)}
                mayEdit={mayEdit}
              />
            ))}
          </ListCard>
        )}
      </Loaded>
      {toDeliver && (
        <ConfirmDialog
          title={t('crm.schools.deliverAll', { count: toDeliver.length })}
          body={t('crm.schools.deliverAllBody')}
          onConfirm={() => deliverAll(toDeliver)}
          success={t('crm.schools.deliveredMsg')}
          refresh={SCHOOL_QUERIES}
          onClose={() => setToDeliver(null)}
        />
      )}
    </>
  );
}

/**
 * Without a matching shoe the row falls back to the booking's own colour, so it stays readable.
 */
function BookingRow({ booking, shoe, mayEdit }: { booking: SchoolBooking; shoe?: SchoolShoe; mayEdit: boolean }) {
  const t = useT();
  // `advanceLeft` falls back to the full advance only when it is undefined. An advance of 500 with
  // no `advanceLeft` counts as 500 left, while an explicit 0 stays 0 and hides the advance chip.
  const { id, status, qty, advance, advanceLeft = advance } = booking;
  const [cancelling, setCancelling] = useState(false);
  const deliver = usePosting(() => deliverBooking(id), {
    success: t('crm.schools.deliveredMsg'),
    refresh: SCHOOL_QUERIES,
  });
  // A booking with no student name was made for a class, so a general label stands in for the
  // pupil.
  const pupil = booking.studentName ?? t('crm.schools.classBooking');
  const size = namedSize(booking.size);

  // The deliver and cancel actions vanish once the status is no longer BOOKED. On cancelling, a
  // refund is sent only if the settle dialog returned payments; an empty list becomes undefined.
  // The dialog takes `advanceLeft` as its amount, so money no longer held is not offered back.
  return (
    <ActionRow
      title={joinParts(pupil, t('crm.schools.classN', { name: booking.className }))}
      sub={joinParts(shoe ? schoolShoeText(shoe) : colourLabel(booking.colour), booking.parentPhone)}
      chips={
        <>
          <ToneChip label={qty > 1 ? `${size} × ${qty}` : size} tone="accent" />
          {advanceLeft > 0 && status === 'BOOKED' && (
            <ToneChip label={`${t('crm.schools.advance')} ${formatRupees(advanceLeft, 0)}`} tone="success" />
          )}
          {status !== 'BOOKED' && <ToneChip label={t(`crm.bookingStatus.${status}`)} tone={STATUS_TONES[status]} />}
        </>
      }
    >
      {mayEdit && status === 'BOOKED' && (
        <>
          <Button variant="outlined" loading={deliver.busy} onClick={() => void deliver.run()}>
            {t('crm.schools.deliver')}
          </Button>
          <IconAction
            label={t('crm.schools.cancelBooking')}
            icon={DeleteOutlinedIcon}
            onClick={() => setCancelling(true)}
          />
        </>
      )}
      <SettleDialog
        open={cancelling}
        danger
        reason
        upTo
        title={t('crm.schools.cancelBooking')}
        subtitle={joinParts(pupil, size)}
        amount={advanceLeft}
        amountLabel={t('crm.schools.advancePaid')}
        confirmLabel={t('crm.schools.cancelBooking')}
        info={advanceLeft > 0 && <Hint>{t('crm.orders.cancelInfo')}</Hint>}
        onSubmit={({ reason, payments }) =>
          cancelBooking(id, { reason, refund: payments.length > 0 ? payments : undefined })
        }
        success={t('common.saved')}
        refresh={BOOKING_QUERIES}
        onClose={() => setCancelling(false)}
      />
    </ActionRow>
  );
}
