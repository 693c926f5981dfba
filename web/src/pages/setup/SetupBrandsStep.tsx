/*
 * Lets the setup wizard add brands one by one and shows the brands and categories there are. The
 * outer component waits for the masters query and passes its lists to the form. Submitting posts
 * the brand and refreshes that same query, which brings the new chip. The form is submitted both
 * by its own Add button and by a button outside it, and only the outside one leads on to the next
 * step.
 */
import type { CatalogMasters } from '@mirvo/domain/api/masters.ts';
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Stack from '@mui/material/Stack';
import { useQuery } from '@tanstack/react-query';
import { useRef, useState, type SyntheticEvent } from 'react';
import { apiPost } from '#platform/http.ts';
import { masterLookups, mastersQuery } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { isSpeltAlike } from '#topics/settings/names.ts';
import { SettingsHeading, SettingsHint } from '#topics/settings/SettingsHint.tsx';
import { AddButton } from '#ui/AddButton.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { TextInput } from '#ui/TextInput.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { usePosting } from '#ui/usePosting.ts';

/**
 * Without the `:empty` rule a row that has no chips would still take up a gap in the surrounding
 * Stack.
 */
const CHIPS = { display: 'flex', flexWrap: 'wrap', gap: 1, '&:empty': { display: 'none' } };

interface Props {
  /** The step's Next button submits the form by this id, so that a brand which is still in the field is added too. */
  formId?: string;
  /**
   * Called after a submit from outside the form, once the brand in the field is saved or there is
   * none to save.
   */
  onNext: () => void;
}

export function SetupBrandsStep(props: Props) {
  const masters = useQuery(mastersQuery);
  return <Loaded query={masters}>{(lists) => <BrandsForm {...props} masters={lists} />}</Loaded>;
}

function BrandsForm({ masters, formId, onNext }: Props & { masters: CatalogMasters }) {
  const t = useT();
  const { brands, categories, categoryLabel } = masterLookups(masters);
  const [name, setName] = useState('');
  const narrow = useIsNarrowScreen();
  const field = useRef<HTMLInputElement>(null);
  // While this is true the Add button is disabled, and a submit from outside the form posts
  // nothing.
  const taken = masters.brands.some((brand) => isSpeltAlike(brand.name, name));
  const adding = usePosting(() => apiPost('/catalog/brands', { name: name.trim() }), {
    inline: true,
    refresh: [mastersQuery.queryKey],
    endsForm: true,
    // Gets the field ready for the next brand. A narrow screen gets no focus here, just as it gets
    // no autoFocus, because focus there usually brings up the on-screen keyboard.
    onSuccess: () => {
      setName('');
      if (!narrow) field.current?.focus();
    },
  });

  // Enter in the field counts as a press of Add, the form's first submit button, and does nothing
  // while that button is disabled.
  async function submit(event: SyntheticEvent<HTMLFormElement, SubmitEvent>) {
    event.preventDefault();
    // Add lies inside the form element, so it gives false; a button tied to the form only by its
    // id lies outside and gives true. This must be read before the await, because currentTarget is
    // reset once the event has been handled.
    const goesOn = !event.currentTarget.contains(event.nativeEvent.submitter);
    const isNew = !taken && name.trim() !== '';
    // With "Acme" typed, Next posts it and moves on only if the posting succeeds, while Add posts
    // it and stays. An empty or taken name skips the posting, so Next moves on straight away.
    if ((!isNew || (await adding.run())) && goesOn) onNext();
  }

  return (
    <Stack sx={{ gap: 2 }}>
      <SettingsHint>{t('setupWizard.brands.sub')}</SettingsHint>
      <Box
        component="form"
        id={formId}
        onSubmit={submit}
        sx={{ display: 'flex', alignItems: 'flex-start', gap: 1, maxWidth: 480 }}
      >
        <TextInput
          label={t('setupWizard.brands.name')}
          autoFocus={!narrow}
          inputRef={field}
          // The next brand then replaces the one that is in the list already.
          onKeyDown={({ key }) => key === 'Enter' && taken && field.current?.select()}
          maxLength={80}
          error={taken}
          helperText={t(taken ? 'setupWizard.brands.taken' : 'setupWizard.brands.nameHelp')}
          value={name}
          onChange={setName}
        />
        <AddButton
          label={t('common.add')}
          type="submit"
          variant="contained"
          disabled={taken || name.trim() === '' || adding.busy}
          sx={{ flexShrink: 0 }}
        />
      </Box>
      <ErrorAlert error={adding.error} />
      <Box sx={CHIPS}>
        {brands.map((brand) => (
          <ToneChip key={brand.id} size="medium" tone="accent" label={brand.name} />
        ))}
      </Box>
      <SettingsHeading title={t('setupWizard.brands.categoriesTitle')} hint={t('setupWizard.brands.categoriesSub')} />
      <Box sx={CHIPS}>
        {categories.map((category) => (
          <Chip key={category.id} variant="outlined" label={categoryLabel(category)} />
        ))}
      </Box>
    </Stack>
  );
}
