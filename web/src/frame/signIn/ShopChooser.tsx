/*
 * Lists the shops of the signed-in user and opens the one that is pressed. A shop just created
 * opens by itself: once its id turns up in the loaded list, an effect runs the same posting as a
 * press does. Somebody without a shop is offered another check or the creation of one instead. The
 * button at the foot clears the user from the session, so that another account can be used.
 */
import AddIcon from '@mui/icons-material/Add';
import RefreshIcon from '@mui/icons-material/Refresh';
import StorefrontOutlinedIcon from '@mui/icons-material/StorefrontOutlined';
import Alert from '@mui/material/Alert';
import Avatar from '@mui/material/Avatar';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Divider from '@mui/material/Divider';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { tOr, useT } from '#platform/messages.ts';
import { useSession } from '#platform/session.ts';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { joinParts } from '#ui/format.ts';
import { initialOf } from '#ui/initial.ts';
import { LoadingBlock } from '#ui/LoadingBlock.tsx';
import { usePosting } from '#ui/usePosting.ts';
import { CHOICE_BADGE, ChoiceRow } from '../ChoiceRow.tsx';
import { myShopsQuery, openShop } from './api.ts';
import { AuthFrame, AuthHeading } from './AuthFrame.tsx';

/**
 * The session's user may be null, as after the button at the foot, so each reading here allows for
 * that.
 */
function UserHeader() {
  const t = useT();
  const user = useSession((session) => session.user);
  return (
    <Stack direction="row" spacing={1.5} sx={{ alignItems: 'center' }}>
      <Avatar src={user?.photoUrl ?? undefined} alt="" sx={CHOICE_BADGE}>
        {initialOf(user?.name)}
      </Avatar>
      <Box sx={{ minWidth: 0, overflowWrap: 'anywhere' }}>
        <Typography sx={{ fontWeight: 600 }}>{user?.name}</Typography>
        <Typography variant="body2" color="textSecondary">
          {t('auth.signedInAs', { email: user?.email })}
        </Typography>
      </Box>
    </Stack>
  );
}

/**
 * Checking again fetches the list anew, and a shop found then brings up the chooser in place of
 * this.
 */
function NoShopYet({ onCheck, onCreate }: { onCheck: () => void; onCreate: () => void }) {
  const t = useT();
  const email = useSession((session) => session.user?.email);
  return (
    <>
      <AuthHeading title={t('auth.noShopTitle')} />
      <Alert severity="info" sx={{ overflowWrap: 'anywhere' }}>
        {t('auth.noShopStaff', { email })}
      </Alert>
      <Button variant="outlined" startIcon={<RefreshIcon />} onClick={onCheck}>
        {t('auth.checkAgain')}
      </Button>
      <Typography color="textSecondary">{t('auth.noShopOwner')}</Typography>
      <Button variant="contained" size="large" onClick={onCreate}>
        {t('auth.createYourShop')}
      </Button>
    </>
  );
}

interface Props {
  /** A shop just created, to be opened without a further tap. */
  openId: string | null;
  onCreate: () => void;
}

export function ShopChooser({ openId, onCreate }: Props) {
  const t = useT();
  const setUser = useSession((session) => session.setUser);
  const shops = useQuery(myShopsQuery);
  // A press and the automatic opening share this one posting, and with it the busy state and the
  // error.
  const opening = usePosting(openShop, { inline: true });
  // A query keeps its earlier data when a later fetch fails. Those shops are left out, so that the
  // error does not stand above a list that may be out of date.
  const rows = shops.error ? [] : (shops.data ?? []);
  const reload = () => void shops.refetch();

  // Stays undefined while openId is null or the list does not hold the new shop yet.
  const created = rows.find((shop) => shop.id === openId);
  // The effect gets the latest run without depending on it. As a dependency, a new function at
  // some later drawing would open the shop again.
  const open = useEffectEvent(opening.run);
  useEffect(() => {
    if (created) void open(created);
  }, [created]);

  function content() {
    // True for a repeated fetch as well, so checking again visibly does something.
    if (shops.isFetching) return <LoadingBlock />;
    // A failed fetch leaves no rows either, but it must not tell somebody that they have no shop.
    if (rows.length === 0 && !shops.error) return <NoShopYet onCheck={reload} onCreate={onCreate} />;
    // Only a failed list offers a retry here. An opening that failed is tried again by pressing
    // the shop.
    return (
      <>
        <ErrorAlert error={shops.error ?? opening.error} onRetry={shops.error ? reload : undefined} />
        <AuthHeading title={t('auth.chooseShop')} />
        <Stack spacing={1} aria-busy={opening.busy} sx={{ opacity: opening.busy ? 0.6 : 1 }}>
          {rows.map((shop) => (
            <ChoiceRow
              key={shop.id}
              badge={<StorefrontOutlinedIcon />}
              title={shop.name}
              sub={joinParts(shop.city, tOr(`staff.roles.${shop.role}`, ''))}
              onClick={() => void opening.run(shop)}
            />
          ))}
        </Stack>
        <Button variant="outlined" startIcon={<AddIcon />} onClick={onCreate}>
          {t('auth.createShop')}
        </Button>
      </>
    );
  }

  return (
    <AuthFrame>
      <UserHeader />
      <Divider />
      {content()}
      <Button fullWidth onClick={() => setUser(null)}>
        {t('auth.useOtherAccount')}
      </Button>
    </AuthFrame>
  );
}
