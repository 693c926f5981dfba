import type { AuthConfig } from '@mirvo/domain/api/auth.ts';
import DevicesOutlinedIcon from '@mui/icons-material/DevicesOutlined';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Divider from '@mui/material/Divider';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { digitsOnly } from '#hands/digits.ts';
import { isDesktop } from '#platform/bridge.ts';
import { useT } from '#platform/messages.ts';
import { storedServerAddress } from '#platform/serverAddress.ts';
import { LeftBills } from '#topics/offline/LeftBills.tsx';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { usePosting } from '#ui/usePosting.ts';
import { authConfigQuery, pairDevice, signInWithReviewCode } from './api.ts';
import { AuthForm, AuthFrame, AuthHeading } from './AuthFrame.tsx';
import { FoldOut } from './FoldOut.tsx';
import { GoogleSignInButton } from './google/GoogleSignInButton.tsx';
import { ServerAddressField } from './ServerAddressField.tsx';

const AS_TYPED = { autoCapitalize: 'none', autoCorrect: 'off', spellCheck: false };

function WaysIn({ config }: { config: AuthConfig }) {
  const t = useT();
  const [reviewCode, setReviewCode] = useState('');
  const [pairOpen, setPairOpen] = useState(false);
  const [shopCode, setShopCode] = useState('');
  const [code, setCode] = useState('');
  const review = usePosting(() => signInWithReviewCode(reviewCode), { inline: true });
  const pair = usePosting(() => pairDevice({ shopCode: shopCode.trim(), code }), { inline: true });
  const busy = review.busy || pair.busy;

  return (
    <>
      <div>
        <Typography sx={{ fontWeight: 600 }}>{t('auth.googleTitle')}</Typography>
        <Typography variant="body2" color="textSecondary">
          {t('auth.googleHelp')}
        </Typography>
      </div>
      {config.googleClientId ? (
        <GoogleSignInButton config={config} />
      ) : (
        <Alert severity="info">{t('errors.GOOGLE_NOT_CONFIGURED')}</Alert>
      )}

      {config.reviewLogin && (
        <FoldOut label={t('auth.reviewLink')}>
          <AuthForm onSubmit={() => review.run()}>
            <Stack direction="row" spacing={1}>
              <TextInput
                autoFocus
                label={t('auth.reviewCode')}
                value={reviewCode}
                onChange={setReviewCode}
                htmlInput={AS_TYPED}
              />
              <Button
                type="submit"
                variant="contained"
                disabled={busy || reviewCode.trim().length < 12}
                sx={{ flexShrink: 0 }}
              >
                {t('auth.reviewButton')}
              </Button>
            </Stack>
            <ErrorAlert error={review.error} />
          </AuthForm>
        </FoldOut>
      )}

      <Divider />
      <Button
        fullWidth
        startIcon={<DevicesOutlinedIcon />}
        aria-expanded={pairOpen}
        onClick={() => setPairOpen(!pairOpen)}
      >
        {t('auth.pairToggle')}
      </Button>
      {pairOpen && (
        <AuthForm onSubmit={() => pair.run()}>
          <Typography variant="body2" color="textSecondary">
            {t('auth.pairHelp')}
          </Typography>
          <CapitalsInput autoFocus label={t('auth.shopCode')} value={shopCode} onChange={setShopCode} maxLength={8} />
          <TextInput
            label={t('auth.pairCode')}
            value={code}
            onChange={(typed) => setCode(digitsOnly(typed, 6))}
            inputMode="numeric"
          />
          <ErrorAlert error={pair.error} />
          <Button type="submit" variant="contained" disabled={busy || shopCode.trim().length < 4 || code.length !== 6}>
            {t('auth.pairButton')}
          </Button>
        </AuthForm>
      )}
    </>
  );
}

export function WelcomeScreen() {
  const t = useT();
  const [server, setServer] = useState(storedServerAddress);
  const config = useQuery(authConfigQuery(server));
  const onServerSaved = (address: string) => (address === server ? void config.refetch() : setServer(address));

  return (
    <AuthFrame>
      <AuthHeading title={t('auth.welcome')} sub={t('auth.welcomeSub')} />
      <LeftBills />
      <Loaded query={config}>{(answer) => <WaysIn config={answer} />}</Loaded>
      {isDesktop() && <ServerAddressField onSaved={onServerSaved} />}
    </AuthFrame>
  );
}
