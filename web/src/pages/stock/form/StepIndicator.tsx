/*
 * Shows how far the user is in the article form, with labels taken from ARTICLE_FORM_STEPS. Wide
 * screens get a row of buttons that report the pressed index through onStep, narrow ones a line of
 * text and a bar without navigation.
 */
import Box from '@mui/material/Box';
import LinearProgress from '@mui/material/LinearProgress';
import Step from '@mui/material/Step';
import StepButton from '@mui/material/StepButton';
import Stepper from '@mui/material/Stepper';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { joinParts } from '#ui/format.ts';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { ARTICLE_FORM_STEPS } from './articleForm.ts';

export function StepIndicator({ step, onStep }: { step: number; onStep: (step: number) => void }) {
  const t = useT();
  const narrow = useIsNarrowScreen();
  const labels = ARTICLE_FORM_STEPS.map((name) => t(`stock.wizard.steps.${name}`));
  if (narrow) {
    // The step counts from 0, so the first of five reads as 1 of 5 and fills the bar to 20
    // percent.
    const progress = joinParts(t('stock.wizard.stepOf', { n: step + 1, total: labels.length }), labels[step]);
    return (
      <Box sx={{ mb: 2 }}>
        <Typography variant="subtitle2" sx={{ mb: 0.75 }}>
          {progress}
        </Typography>
        <LinearProgress
          variant="determinate"
          aria-label={progress}
          value={((step + 1) * 100) / labels.length}
          sx={{ height: 6, borderRadius: 3 }}
        />
      </Box>
    );
  }
  // Any step can be pressed in any order. A tick means only that the step lies before the current
  // one, not that its fields are valid.
  return (
    <Stepper nonLinear alternativeLabel activeStep={step} sx={{ mb: 2 }}>
      {labels.map((label, index) => (
        <Step key={index} completed={index < step}>
          <StepButton onClick={() => onStep(index)} sx={{ m: 0, p: 0, borderRadius: 1 }}>
            {label}
          </StepButton>
        </Step>
      ))}
    </Stepper>
  );
}
