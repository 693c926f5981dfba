/*
 * Shows the setup of a shop as a list of numbered steps, one open at a time, to staff who may edit
 * the settings. The saved `setupStep` tells how far the shop has come, while the open step is
 * local state, so going back loses no progress. A step calls moveOn when it is through, which
 * opens the next step and saves its number if it is higher than the saved one. The last step calls
 * finish, which marks the setup as done and then leaves.
 */
import type { Shop } from '@mirvo/domain/api/shop.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Card from '@mui/material/Card';
import Stack from '@mui/material/Stack';
import { useMutation } from '@tanstack/react-query';
import { useState, type ReactNode } from 'react';
import { useNavigate } from 'react-router';
import { useT } from '#platform/messages.ts';
import { currentVisit } from '#platform/pageVisit.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { refreshShop, saveShop } from '#topics/settings/api.ts';
import { BusinessLinesSection } from '#topics/settings/BusinessLinesSection.tsx';
import { PrinterSettingsSection } from '#topics/settings/PrinterSettingsSection.tsx';
import { SettingsHint } from '#topics/settings/SettingsHint.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { SetupProfileStep, SetupTaxStep } from './formSteps.tsx';
import { SetupBrandsStep } from './SetupBrandsStep.tsx';
import { SetupDoneStep } from './SetupDoneStep.tsx';
import { WizardStep } from './WizardStep.tsx';

/**
 * The order here is the order on screen, and a step's position plus one is the number saved in
 * `setupStep`. Moving or inserting a step therefore changes what the numbers already saved stand
 * for. The names are also part of the message keys.
 */
const SETUP_STEPS = ['profile', 'lines', 'tax', 'brands', 'printers', 'done'] as const;
type SetupStep = (typeof SETUP_STEPS)[number];

/** The shop's `setupStep` is the furthest step reached, counted from 1, until it becomes this. */
const SETUP_DONE_STEP = 99;

/** These have a button of their own that saves and moves on. */
const SAVING_STEPS: readonly SetupStep[] = ['profile', 'lines', 'tax'];

export function SetupWizardPage() {
  const t = useT();
  const allowed = useCurrentStaffRights().can('settings', 'edit');
  const shop = useCurrentShop();
  // Wizard must mount with a loaded shop, because it picks its opening step from `setupStep` only
  // once.
  if (allowed) return <Loaded query={shop}>{(current) => <Wizard shop={current} />}</Loaded>;
  return (
    <>
      <PageHeader title={t('setupWizard.title')} />
      <Card>
        <EmptyState title={t('setupWizard.noAccess')} />
      </Card>
    </>
  );
}

/** Next submits the form of these, so that what stands in their fields is kept. */
const FORM_IDS: Partial<Record<SetupStep, string>> = { brands: 'setup-brands', printers: 'setup-printers' };

function useSetupProgress({ setupStep }: Shop) {
  const navigate = useNavigate();
  // With six steps, a saved 6 still means that the last one is open; only a higher number such as
  // 99 counts as complete.
  const complete = setupStep > SETUP_STEPS.length;
  // A shop that has saved 0 starts at step 1.
  const reached = Math.max(1, setupStep);
  // Only the first render uses this value, so a later refresh of the shop does not move the open
  // step. A completed setup opens at step 1 for looking through.
  const [active, setActive] = useState(complete ? 1 : reached);

  // One scope sends them in turn, so that quick presses cannot leave a lower step saved last.
  const saving = useMutation({
    mutationFn: (step: number) => saveShop({ setupStep: step }),
    // The refresh is not returned, so the mutation counts as finished without waiting for it.
    onSuccess: () => void refreshShop(),
    scope: { id: 'setupStep' },
  });

  function moveOn() {
    // The last step has no next one, so the number stays at 6 there.
    const next = Math.min(active + 1, SETUP_STEPS.length);
    setActive(next);
    // Progress only ever rises. With 4 saved and step 2 open, step 3 opens without a save; with
    // step 4 open, 5 is opened and saved. After completion nothing is saved here.
    if (next > setupStep) saving.mutate(next);
  }

  // Saves the done mark and opens the route only if that succeeds; a setup that is already
  // complete leaves without saving.
  function finish(route: string) {
    // Remembered before the save and compared after it, so that someone who has gone to another
    // screen in the meantime is not pulled away from it.
    const visit = currentVisit();
    const leave = () => void (currentVisit() === visit && navigate(route));
    if (complete) leave();
    else saving.mutate(SETUP_DONE_STEP, { onSuccess: leave });
  }

  return { complete, reached, active, setActive, moveOn, finish, saving };
}

function Wizard({ shop }: { shop: Shop }) {
  const t = useT();
  const { complete, reached, active, setActive, moveOn, finish, saving } = useSetupProgress(shop);

  // These elements are created on each render, but only the one for the active step is put on the
  // page. Opening another step therefore unmounts the current one, and fields it has not saved are
  // lost.
  const contents: Record<SetupStep, ReactNode> = {
    profile: <SetupProfileStep shop={shop} onSaved={moveOn} />,
    lines: <BusinessLinesSection shop={shop} editable onSaved={moveOn} saveLabel={t('setupWizard.saveNext')} />,
    tax: <SetupTaxStep shop={shop} onSaved={moveOn} />,
    brands: <SetupBrandsStep formId={FORM_IDS.brands} onNext={moveOn} />,
    printers: (
      <Stack sx={{ gap: 2 }}>
        <SettingsHint>{t('setupWizard.printers.sub')}</SettingsHint>
        <PrinterSettingsSection formId={FORM_IDS.printers} onNext={moveOn} />
      </Stack>
    ),
    done: <SetupDoneStep busy={saving.isPending} onFinish={finish} />,
  };

  // The saving steps get a Skip that moves on without sending their fields, yet still counts the
  // next step as reached. The steps with a form id get a Next that submits that form, and the form
  // then decides whether to call moveOn. The last step has only Back.
  const buttonsOf = (step: SetupStep) => (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1, mt: 1.5 }}>
      {active > 1 && (
        <Button data-steps-back onClick={() => setActive(active - 1)}>
          {t('common.back')}
        </Button>
      )}
      {SAVING_STEPS.includes(step) && <Button onClick={moveOn}>{t('setupWizard.skip')}</Button>}
      {FORM_IDS[step] && (
        <Button variant="contained" type="submit" form={FORM_IDS[step]}>
          {t('common.next')}
        </Button>
      )}
    </Box>
  );

  const progress = complete
    ? t('setupWizard.complete')
    : t('setupWizard.progress', { n: reached, total: SETUP_STEPS.length });
  return (
    <>
      <PageHeader
        title={t('setupWizard.title')}
        subtitle={t('setupWizard.subtitle')}
        actions={<ToneChip size="medium" tone={complete ? 'success' : 'accent'} label={progress} />}
      />
      <SectionCard>
        {SETUP_STEPS.map((step, index) => (
          <WizardStep
            key={step}
            number={index + 1}
            name={t(`setupWizard.steps.${step}`)}
            summary={t(`setupWizard.${step}.short`)}
            done={index + 1 < reached}
            onOpen={() => setActive(index + 1)}
          >
            {index + 1 === active && (
              <>
                {contents[step]}
                {buttonsOf(step)}
              </>
            )}
          </WizardStep>
        ))}
      </SectionCard>
      <ErrorAlert error={saving.error} />
    </>
  );
}
