/*
 * Adds or edits a wholesale party in a dialog, with its opening balance. Saving takes two requests
 * in order, the party and then the opening balance, because the second needs the id that the first
 * returns. When a new party is refused as a duplicate of a known customer, the footer offers a
 * second submit button that sends the same form with that customer's id. The refs carry what one
 * save must tell the next; the form holds the rest.
 */
import type { WholesaleParty } from '@mirvo/domain/api/wholesale/parties.ts';
import { addDays, todayIst } from '@mirvo/domain/dates.ts';
import { INDIAN_STATES } from '@mirvo/domain/states.ts';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { isApiErrorCode } from '#platform/apiError.ts';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { capitalsAndDigits } from '#ui/bindings.ts';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { DateField } from '#ui/DateField.tsx';
import { FieldGrid, FullRow } from '#ui/FieldGrid.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { namedOptions, toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PhoneInput } from '#ui/PhoneInput.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { typedGstin } from '#ui/stateOptions.ts';
import { TextInput } from '#ui/TextInput.tsx';
import { ToggleChoice } from '#ui/ToggleChoice.tsx';
import { useForm, type Form } from '#ui/useForm.ts';
import { WHOLESALE, wholesaleApi, wholesaleQueries } from '../api.ts';
import { useWholesaleRights } from '../frame/rights.ts';
import { WholesaleDialog } from '../kit/dialogs.tsx';
import { ShareField } from '../kit/fields.tsx';
import { newPartyForm, partyFaults, partyRequest, type PartyForm } from './partyForm.ts';

const STATES = INDIAN_STATES.map(({ label, code }) => ({ value: code, label: `${label} (${code})` }));

/**
 * Reads the customer out of a DUPLICATE error. The details are checked field by field, and another
 * error, or one that lacks the id or the name, gives null, so no adopt button shows.
 */
function knownCustomer(error: unknown) {
  const { customerId, name } = (isApiErrorCode(error, 'DUPLICATE') && error.details) || {};
  return typeof customerId === 'string' && typeof name === 'string' ? { customerId, name } : null;
}

interface Props {
  /** The party to edit; none to add one. */
  party?: WholesaleParty;
  onSaved?: (party: WholesaleParty) => unknown;
  onClose: () => void;
}

export function PartyFormDialog({ party, onSaved, onClose }: Props) {
  const t = useT();
  const { edit } = useWholesaleRights();
  const shop = useCurrentShop().data;
  // A list read within the last minute is used again without a new request.
  const agents = useQuery({ ...wholesaleQueries.agents(), staleTime: 60_000 }).data ?? [];
  const form = useForm(() => newPartyForm(shop?.stateCode ?? '', party));
  const { stateCode, creditLimit, opening, openingDate, openingDue } = form.values;
  const faults = partyFaults(form.values);
  // False while either state is unknown, so the IGST note does not show before the shop has
  // loaded. Party 27 with shop 29 gives true; an empty party state gives false.
  const otherState = Boolean(stateCode && shop?.stateCode) && stateCode !== shop?.stateCode;
  const chargesGst = shop?.settings.gstMode === 'REGULAR';
  // An inactive agent is offered only when the party already has them; otherwise the select would
  // have no option for its current value.
  const offeredAgents = agents.filter((agent) => agent.active || agent.id === party?.agentId);
  // When the opening balance fails after a new party was made, the next Save must not make the party again.
  const savedId = useRef(party?.id);
  /** The retail customer who has the typed mobile, and whether they are to become the party. */
  const [known, setKnown] = useState<{ customerId: string; name: string } | null>(null);
  // A ref, not state: the button's click sets it just before the submit that the same click
  // causes, and save must read it without waiting for a render.
  const adopts = useRef(false);

  // Throws when either request fails. If the party was saved and the opening balance was not, the
  // next call updates that party and posts the opening balance again.
  async function save() {
    // Read before savedId is set below, as the opening balance rule still needs to know whether
    // this call made the party.
    const isNew = savedId.current === undefined;
    const customerId = adopts.current ? known?.customerId : undefined;
    // Cleared before the request, so that after a failed adoption a plain Save does not adopt the
    // customer unasked.
    adopts.current = false;
    const request = { ...partyRequest(form.values), customerId };
    const saved = await wholesaleApi.partySave(savedId.current, request).catch((error: unknown) => {
      // Replaces the former offer on each failure: an error of another kind, or one while editing,
      // takes the adopt button away. The error is thrown on, so the opening balance is not posted.
      setKnown(isNew ? knownCustomer(error) : null);
      throw error;
    });
    // Must come before the opening balance is posted, since a failure there skips whatever follows
    // it.
    savedId.current = saved.id;
    // Null sends nothing and so leaves a stored opening balance alone. Zero is sent only for a
    // party that existed before this save, where it can replace an earlier amount; a new party
    // with zero needs no request.
    if (opening !== null && (opening > 0 || !isNew)) {
      // A cleared date is an empty string in the form and is left out of the request.
      const dates = { date: openingDate || undefined, dueDate: openingDue || undefined };
      await wholesaleApi.opening(saved.id, { amount: opening, ...dates });
    }
    return saved;
  }

  // A single fault that is true blocks saving. The state is locked while a GSTIN is filled in,
  // because the first two digits of a GSTIN are its state code; typing one may therefore set more
  // than its own field. The adopt button is a submit button, so it goes through the same checks
  // and the same save.
  return (
    <WholesaleDialog
      title={t(party ? 'wholesale.party.edit' : 'wholesale.party.add')}
      canSubmit={!Object.values(faults).includes(true)}
      onSubmit={save}
      source={
        party && form.record(async () => newPartyForm('', (await readAgain(wholesaleQueries.party(party.id))).party))
      }
      success={t('common.saved')}
      refresh={[...WHOLESALE, ['customers']]}
      onSuccess={onSaved}
      onClose={onClose}
      footer={
        known && (
          <Button type="submit" onClick={() => (adopts.current = true)}>
            {t('wholesale.party.adopt', { name: known.name })}
          </Button>
        )
      }
    >
      <FieldGrid>
        <TextInput autoFocus required label={t('wholesale.party.name')} maxLength={120} {...form.field('name')} />
        <PhoneInput label={t('common.mobile')} {...form.field('phone')} />
        <TextInput label={t('wholesale.party.city')} maxLength={80} {...form.field('city')} />
        <OptionSelect
          label={t('wholesale.party.state')}
          options={withEmpty('—', STATES)}
          helperText={otherState && chargesGst && t('wholesale.party.igstNote')}
          disabled={form.values.gstin !== ''}
          {...form.field('stateCode')}
        />
        <FullRow>
          <TextInput multiline label={t('common.address')} maxLength={300} {...form.field('address')} />
        </FullRow>
        <CapitalsInput
          label={t('common.gstin')}
          clean={capitalsAndDigits(15)}
          error={faults.gstin}
          helperText={faults.gstin && t('wholesale.party.gstinBad')}
          value={form.values.gstin}
          onChange={(typed) => form.set(typedGstin(typed))}
        />
        <CapitalsInput label={t('wholesale.party.pan')} clean={capitalsAndDigits(10)} {...form.field('pan')} />
        <RupeeField
          label={t('wholesale.party.creditLimit')}
          helperText={creditLimit === null && t('wholesale.noLimit')}
          {...form.field('creditLimit')}
        />
        <IntegerField
          label={t('wholesale.party.creditDays')}
          max={365}
          placeholder={shop && String(shop.settings.wholesale.creditDays)}
          {...form.field('creditDays')}
        />
        <ToggleChoice
          fullWidth
          aria-label={t('wholesale.party.rateBasis')}
          options={toOptions(['WSP', 'MRP'] as const, (basis) => t(`wholesale.party.basis${basis}`))}
          {...form.field('rateBasis')}
        />
        <ShareField label={t('wholesale.party.discount')} {...form.field('discountBp')} />
        <OptionSelect
          label={t('wholesale.agent.one')}
          options={withEmpty(t('wholesale.agent.none'), namedOptions(offeredAgents))}
          {...form.field('agentId')}
        />
        {edit && <OpeningFields form={form} editing={party !== undefined} />}
        <FullRow>
          <TextInput label={t('common.notes')} maxLength={300} {...form.field('notes')} />
        </FullRow>
      </FieldGrid>
    </WholesaleDialog>
  );
}

/**
 * Rendered only for users with the edit right.
 */
function OpeningFields({ form, editing }: { form: Form<PartyForm>; editing: boolean }) {
  const t = useT();
  // Both dates wait for an amount, as save posts them only along with one. Zero counts as an
  // amount; only null disables them.
  const date = { clearable: true, disabled: form.values.opening === null };
  // The due date's range starts 365 - 90 = 275 days before the opening date, or before today while
  // no opening date is typed.
  return (
    <>
      <RupeeField
        label={t('wholesale.party.opening')}
        helperText={t(editing ? 'wholesale.party.openingKeep' : 'wholesale.party.openingHelp')}
        {...form.field('opening')}
      />
      <DateField
        look="back"
        label={t('wholesale.party.openingDate')}
        max={todayIst()}
        {...date}
        {...form.field('openingDate')}
      />
      <DateField
        look="around"
        // Old dues are late, or due within 90 days: any later day is that of the year before.
        start={addDays(form.values.openingDate || todayIst(), 90 - 365)}
        label={t('wholesale.dueDate')}
        {...date}
        {...form.field('openingDue')}
      />
    </>
  );
}
