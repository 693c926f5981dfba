/*
 * Leads staff with the right to edit settings through an import: choose a kind, upload, match,
 * check, result. useImportSteps holds the progress, and ImportFlow decides from `kind`, `job`,
 * `step` and `result` which sections to draw. The sections move the flow on by calling that same
 * object.
 */
import { IMPORT_KINDS } from '@mirvo/domain/imports.ts';
import Box from '@mui/material/Box';
import LinearProgress from '@mui/material/LinearProgress';
import Step from '@mui/material/Step';
import StepLabel from '@mui/material/StepLabel';
import Stepper from '@mui/material/Stepper';
import Typography from '@mui/material/Typography';
import { currentLanguage, useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { OwnerOnlyNotice } from '#ui/OwnerOnlyNotice.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { useForm } from '#ui/useForm.ts';
import { CommitSection } from './check/CommitSection.tsx';
import { ImportPreviewPanel } from './check/ImportPreviewPanel.tsx';
import { ImportKindCard } from './ImportKindCard.tsx';
import { ImportResultCard } from './ImportResultCard.tsx';
import { MatchSection } from './MatchSection.tsx';
import { RecentImportsList } from './RecentImportsList.tsx';
import { UploadSection, type TemplateChoice } from './UploadSection.tsx';
import { IMPORT_STEPS, useImportSteps, type ImportStep } from './useImportSteps.ts';

/**
 * The zero minimum lets a column shrink below its content's width, so long words cannot push the
 * grid out of the page.
 */
const KIND_GRID = {
  display: 'grid',
  gridTemplateColumns: { xs: 'minmax(0, 1fr)', md: 'repeat(3, minmax(0, 1fr))' },
  gap: 2,
  mb: 2,
};

/**
 * The flow is a component of its own, so its hooks run only for staff who are allowed in.
 */
export function ImportsPage() {
  const t = useT();
  if (useCurrentStaffRights().can('settings', 'edit')) return <ImportFlow />;
  return (
    <>
      <PageHeader title={t('imports.title')} />
      <OwnerOnlyNotice sub={t('imports.noAccess')} />
    </>
  );
}

function ImportFlow() {
  const t = useT();
  const steps = useImportSteps();
  // Kept here rather than in UploadSection, so the chosen template layout and language outlast
  // that section when it leaves the screen.
  const template = useForm<TemplateChoice>({ layout: 'articles', language: currentLanguage() });
  // Matching shows while there is a job but no result, so it can stand above the preview during
  // the `check` step.
  const { step, kind, job, result } = steps;
  // Once there is a job, back calls `uploadAnother`; with only a kind chosen it calls `startOver`.
  // The header offers neither before a kind is chosen or after the result is in.
  const back = job ? steps.uploadAnother : steps.startOver;
  return (
    <Box sx={{ '& .MuiButton-root': { minHeight: 44 } }}>
      <PageHeader
        title={t('imports.title')}
        subtitle={t('imports.subtitle')}
        back={kind && !result ? back : undefined}
      />
      <StepIndicator step={step} />
      {!kind && (
        <>
          <Box sx={KIND_GRID}>
            {IMPORT_KINDS.map((key) => (
              <ImportKindCard key={key} kind={key} onChoose={() => steps.chooseKind(key)} />
            ))}
          </Box>
          {steps.resuming && <LinearProgress aria-label={t('common.loading')} sx={{ mb: 2 }} />}
          <RecentImportsList resuming={steps.resuming} onContinue={steps.resume} />
        </>
      )}
      {kind && !job && <UploadSection kind={kind} template={template} steps={steps} />}
      {job && !result && <MatchSection job={job} steps={steps} />}
      {job && step === 'check' && (
        <>
          <ImportPreviewPanel job={job} />
          <CommitSection job={job} steps={steps} />
        </>
      )}
      {result && <ImportResultCard result={result} onAnother={steps.startOver} />}
    </Box>
  );
}

function StepIndicator({ step }: { step: ImportStep }) {
  const t = useT();
  // Counts from zero, as the Stepper expects, so the narrow text adds one: the first step has
  // place 0 and reads as step 1.
  const place = IMPORT_STEPS.indexOf(step);
  return useIsNarrowScreen() ? (
    <Typography variant="subtitle2" color="textSecondary" sx={{ mb: 2 }}>
      {t('imports.stepOf', { n: place + 1, total: IMPORT_STEPS.length, name: t(`imports.steps.${step}`) })}
    </Typography>
  ) : (
    <Stepper activeStep={place} alternativeLabel sx={{ my: 3 }}>
      {IMPORT_STEPS.map((key) => (
        <Step key={key}>
          <StepLabel>{t(`imports.steps.${key}`)}</StepLabel>
        </Step>
      ))}
    </Stepper>
  );
}
