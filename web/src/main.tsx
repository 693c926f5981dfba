import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { guardBack } from '#hands/backPress.ts';
import { guardCursor } from '#hands/cursor.ts';
import { selectFigures } from '#hands/figures.ts';
import { awaitFirstScreen, listenToHands } from '#hands/listen.ts';
import { handleStartupReturn } from '#platform/driveReturn.ts';
import { watchInstallPrompt } from '#platform/install.ts';
import { startServiceWorker } from '#platform/serviceWorker.ts';
import { followOtherWindows } from '#platform/session.ts';
import { restoreShopClock } from '#platform/shopClock.ts';
import { registerOfflineInvoices } from '#topics/offline/invoices.ts';
import { forgetDataOnHandOver } from './frame/handOver.ts';
import { preloadFirstScreen } from './frame/preload.ts';
import { Root } from './frame/Root.tsx';

restoreShopClock();
handleStartupReturn();
watchInstallPrompt();
startServiceWorker();
followOtherWindows();
forgetDataOnHandOver();
registerOfflineInvoices();
// What goes no further does not move the cursor.
listenToHands();
guardCursor();
selectFigures();
guardBack();
const onDrawn = awaitFirstScreen();

// Not awaited at the top: the screen's script imports this one, and would wait for it in turn.
void preloadFirstScreen().then(() => {
  const root = document.getElementById('root');
  if (!root) return;
  createRoot(root).render(
    <StrictMode>
      <Root onDrawn={onDrawn} />
    </StrictMode>,
  );
});
