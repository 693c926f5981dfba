import type { SaveSettingsRequest, Shop, ShopSettings } from '@mirvo/domain/api/shop.ts';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { currentShopQuery } from '#platform/shop.ts';
import { membersOf } from '#ui/bindings.ts';
import { isSame } from '#ui/merge.ts';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { refreshShop, saveSettings } from './api.ts';

export interface SectionProps {
  shop: Shop;
  editable: boolean;
}

/**
 * A form that shows what is stored, whoever changes it, until its first edit. From then until it is saved, a refresh takes
 * away nothing that was typed.
 */
export function useWorkingCopy<Values extends object>(
  shop: Shop,
  storedIn: (shop: Shop) => Values,
  send: (values: Values) => Promise<unknown>,
  onSaved?: () => void,
) {
  const t = useT();
  const stored = storedIn(shop);
  const form = useForm(stored);
  const { values } = form;
  /** What the form held when nothing in it was unsaved. */
  const [settled, settle] = useState(values);
  if (values === settled && !isSame(values, stored)) {
    settle(stored);
    form.reset(stored);
  }

  async function sendAndRefresh() {
    await send(values);
    await refreshShop();
    // What was typed while the save was under way is still unsaved.
    settle(values);
  }
  const save = usePosting(sendAndRefresh, {
    inline: true,
    source: form.record(async () => storedIn(await readAgain(currentShopQuery))),
    success: t('common.saved'),
    refresh: [],
    onSuccess: onSaved,
  });

  return { values, set: form.set, field: membersOf({ value: values, onChange: form.set }), save };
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
  const storedIn = ({ settings }: Shop) =>
    Object.fromEntries(keys.map((key) => [key, settings[key]])) as Pick<ShopSettings, Key>;
  return useWorkingCopy(shop, storedIn, send, onSaved);
}
