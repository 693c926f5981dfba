/*
 * Keeps the editable copy behind a settings section and saves it. useWorkingCopy joins a stored
 * form to a posting that sends the values, refreshes the shop and then settles the form.
 * useEditSettingsKeys builds on it for sections that own some keys of the shop's settings,
 * supplying both how these are read and how they are sent.
 */
import type { SaveSettingsRequest, Shop, ShopSettings } from '@mirvo/domain/api/shop.ts';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { currentShopQuery } from '#platform/shop.ts';
import { membersOf } from '#ui/bindings.ts';
import { usePosting } from '#ui/usePosting.ts';
import { useStoredForm } from '#ui/useStoredForm.ts';
import { refreshShop, saveSettings } from './api.ts';

export interface SectionProps {
  shop: Shop;
  editable: boolean;
}

/** Edits what `storedIn` finds in the shop. */
export function useWorkingCopy<Values extends object>(
  shop: Shop,
  storedIn: (shop: Shop) => Values,
  send: (values: Values) => Promise<unknown>,
  onSaved?: () => void,
) {
  const t = useT();
  const form = useStoredForm(storedIn(shop));
  const { values } = form;

  // The order matters: the form settles only once the refreshed shop has arrived. If `send`
  // rejects, neither later step runs, so the form is not settled and the failure goes to
  // `usePosting`.
  async function sendAndRefresh() {
    await send(values);
    await refreshShop();
    form.settle();
  }
  const save = usePosting(sendAndRefresh, {
    inline: true,
    endsForm: true,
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
    // What `tidy` returns is spread last and wins over the typed values; a key it leaves out is
    // sent as typed.
    return saveSettings({ ...changes, ...tidy?.(values) });
  }
  // Picks the same keys that `send` writes, so the form compares and saves exactly what the
  // section owns.
  const storedIn = ({ settings }: Shop) =>
    Object.fromEntries(keys.map((key) => [key, settings[key]])) as Pick<ShopSettings, Key>;
  return useWorkingCopy(shop, storedIn, send, onSaved);
}
