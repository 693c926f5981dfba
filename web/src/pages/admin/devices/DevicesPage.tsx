/*
 * Lists the shop's devices and lets staff with the right permissions add or remove them. The page
 * owns the state of both dialogs: a flag for adding, and the chosen device for removing. The query
 * returns the devices together with the id of the current one, which the rows use to mark it and
 * to withhold its remove button. After either dialog the list is loaded again, so the rows follow
 * the server and are not edited locally.
 */
import type { ShopDevice } from '@mirvo/domain/api/auth.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { formatDateTime } from '#ui/format.ts';
import { ListCard } from '#ui/ListCard.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { TitleWithChips } from '#ui/TitleWithChips.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { devicesQuery, removeDevice } from '../api.ts';
import { AddDeviceDialog } from './AddDeviceDialog.tsx';

/**
 * Used only as the example in the subtitle's help text.
 */
const SAMPLE_BILL_NUMBER = 'MF/C2/26-27/0001';

export function DevicesPage() {
  const t = useT();
  const { can, special } = useCurrentStaffRights();
  const list = useQuery(devicesQuery);
  const [adding, setAdding] = useState(false);
  // The device itself doubles as the open flag: null means that no confirmation is shown.
  const [removing, setRemoving] = useState<ShopDevice | null>(null);
  // Both actions need the manageStaff special right, but each adds a different one: creating staff
  // for adding a device, editing settings for removing one. A viewer may therefore have just one
  // of the two.
  const mayAdd = special('manageStaff') && can('staff', 'create');
  const mayRemove = special('manageStaff') && can('settings', 'edit');

  // Reloads on any close, cancelled or not, because the new device is paired elsewhere and this
  // page is not told when that happens.
  function stopAdding() {
    setAdding(false);
    void list.refetch();
  }

  return (
    <>
      <PageHeader
        title={t('devices.title')}
        subtitle={t('devices.seriesHelp', { example: SAMPLE_BILL_NUMBER })}
        actions={mayAdd && <AddButton label={t('devices.add')} variant="contained" onClick={() => setAdding(true)} />}
      />
      <Loaded query={list}>
        {({ devices, current }) => (
          <ListCard empty={t('devices.none')}>
            {devices.map((device) => (
              <DeviceRow
                key={device.id}
                device={device}
                isCurrent={device.id === current}
                onRemove={mayRemove ? setRemoving : undefined}
              />
            ))}
          </ListCard>
        )}
      </Loaded>
      {adding && <AddDeviceDialog onClose={stopAdding} />}
      {removing && (
        <ConfirmDialog
          danger
          title={t('devices.remove')}
          body={t('devices.removeHelp', { name: removing.name })}
          onConfirm={() => removeDevice(removing.id)}
          refresh={[devicesQuery.queryKey]}
          onClose={() => setRemoving(null)}
        />
      )}
    </>
  );
}

interface RowProps {
  device: ShopDevice;
  isCurrent: boolean;
  /**
   * Left out when the viewer may not remove devices, which hides the button on each row.
   */
  onRemove?: (device: ShopDevice) => void;
}

/**
 * The remove button needs three things: a handler, a device that is still active, and a device
 * other than the current one. A removed device stays listed, with a greyed name and its own chip.
 * One without a lastSeenAt reads as never used.
 */
function DeviceRow({ device, isCurrent, onRemove }: RowProps) {
  const t = useT();
  const { name, kind, seriesCode, active, lastSeenAt } = device;
  return (
    <ListRow
      title={
        <TitleWithChips
          title={
            <Box component="span" sx={{ color: active ? undefined : 'text.secondary' }}>
              {name}
            </Box>
          }
        >
          <ToneChip label={t(`common.deviceKinds.${kind}`)} />
          {seriesCode && <ToneChip tone="accent" label={t('devices.series', { code: seriesCode })} />}
          {!active && <ToneChip tone="error" label={t('devices.removed')} />}
          {isCurrent && <ToneChip tone="success" label={t('devices.thisDevice')} />}
        </TitleWithChips>
      }
      sub={lastSeenAt ? t('devices.lastSeen', { when: formatDateTime(lastSeenAt) }) : t('devices.neverUsed')}
      right={
        onRemove && active && !isCurrent ? (
          <Button color="error" onClick={() => onRemove(device)}>
            {t('devices.remove')}
          </Button>
        ) : null
      }
    />
  );
}
