/*
 * Draws a card at the end of the drawer that leads to the other form of the client. The addresses
 * come from the server's public configuration, and the platform decides which one is used. Where
 * there is no fitting address or device, nothing is drawn.
 */
import type { AuthConfig } from '@mirvo/domain/api/auth.ts';
import DesktopWindowsOutlinedIcon from '@mui/icons-material/DesktopWindowsOutlined';
import PublicIcon from '@mui/icons-material/Public';
import ButtonBase from '@mui/material/ButtonBase';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { isDesktop } from '#platform/bridge.ts';
import { detectDeviceKind } from '#platform/device.ts';
import { apiGet } from '#platform/http.ts';
import { isWebAddress, openExternalUrl } from '#platform/links.ts';
import { useT } from '#platform/messages.ts';
import { DRAWER_INK, drawerRow } from './drawerInk.ts';

const CARD = { ...drawerRow(52), mt: 1, border: `1px solid ${DRAWER_INK.line}` };

function Caption({ title, sub }: { title: string; sub: string }) {
  return (
    <span>
      <Typography component="span" sx={{ display: 'block', fontSize: 14, fontWeight: 600 }}>
        {title}
      </Typography>
      <Typography component="span" sx={{ display: 'block', fontSize: 12, color: DRAWER_INK.faint }}>
        {sub}
      </Typography>
    </span>
  );
}

/** Offers the other form of the client: the web application on the desktop, the Windows one in a PC's browser. */
export function AppDownloadLink() {
  const t = useT();
  // The answer counts as fresh for 3,600,000 ms, one hour, so mounting the card again while it is
  // cached sends no new request.
  const config = useQuery({
    queryKey: ['auth', 'config'],
    queryFn: () => apiGet<AuthConfig>('/auth/config'),
    staleTime: 3_600_000,
  });
  // Until the answer arrives, or if the request fails, both addresses are undefined and the card
  // stays away.
  const { webUrl, windowsUrl } = config.data?.apps ?? {};

  if (isDesktop()) {
    if (!webUrl) return null;
    return (
      <ButtonBase onClick={() => openExternalUrl(webUrl)} sx={CARD}>
        <PublicIcon color="secondary" />
        <Caption title={t('nav.webApp')} sub={t('nav.webAppSub')} />
      </ButtonBase>
    );
  }

  // A phone or tablet gets no card, even when a Windows address is configured.
  if (!windowsUrl || detectDeviceKind() !== 'DESKTOP') return null;
  // An address that passes isWebAddress opens in a new tab, without access to this window. Any
  // other is offered as a download under a fixed file name.
  const opening = isWebAddress(windowsUrl)
    ? { target: '_blank', rel: 'noopener noreferrer' }
    : { download: 'Mirvo-Setup.exe' };
  return (
    <ButtonBase href={windowsUrl} {...opening} sx={CARD}>
      <DesktopWindowsOutlinedIcon color="secondary" />
      <Caption title={t('nav.windowsApp')} sub={t('nav.windowsAppSub')} />
    </ButtonBase>
  );
}
