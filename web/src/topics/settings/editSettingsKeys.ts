import type { SaveSettingsRequest, Shop, ShopSettings } from '@mirvo/domain/api/shop.ts';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { membersOf } from '#ui/bindings.ts';
import { usePosting } from '#ui/usePosting.ts';
import { refreshShop, saveSettings } from './api.ts';

export interface SectionProps {
  shop: Shop;
  editable: boolean;
}

/**
 * A form that shows what is stored, whoever changes it, until its first edit. From then until it is saved it shows
 * its own copy, so that a refresh never takes away what was typed.
 */
export function useWorkingCopy<Values extends object>(
  stored: Values,
  send: (values: Values) => Promise<unknown>,
  onSaved?: () => void,
) {
  const t = useT();
  const [edited, setEdited] = useState<Values | null>(null);
  const values = edited ?? stored;
  const set = (patch: Partial<Values>) => setEdited((old) => ({ ...(old ?? stored), ...patch }));

  async function sendAndRefresh() {
    await send(values);
    await refreshShop();
    // What was typed while the save was under way is still unsaved.
    setEdited((now) => (now === values ? null : now));
  }
  const save = usePosting(sendAndRefresh, { inline: true, success: t('common.saved'), onSuccess: onSaved });

  return { values, set, field: membersOf({ value: values, onChange: setEdited }), save };
}

interface Options<Key extends keyof ShopSettings> {
  /** The keys that are saved otherwise than as they were typed. */
  tidy?: (values: Pick<ShopSettings, Key>) => Partial<Pick<ShopSettings, Key>>;
  onSaved?: () => void;
}

/** The state of a section that owns these keys. It sends no others, so that two sections never undo each other. */
export function useEditSettingsKeys<Key extends keyof ShopSettings>(
  shop: Shop,
  keys: readonly Key[],
  { tidy, onSaved }: Options<Key> = {},
) {
  function send(values: Pick<ShopSettings, Key>) {
    const changes: SaveSettingsRequest = {};
    for (const key of keys) Object.assign(changes, { [key]: values[key] });
    return saveSettings({ ...changes, ...tidy?.(values) });
  }
  return useWorkingCopy<Pick<ShopSettings, Key>>(shop.settings, send, onSaved);
}
