import type { SaveSettingsRequest, SaveShopRequest } from '@mirvo/domain/api/shop.ts';
import { apiPut } from '#platform/http.ts';
import { queryClient } from '#platform/queryClient.ts';

export const saveShop = (changes: SaveShopRequest) => apiPut('/shops/current', changes);

export const saveSettings = (changes: SaveSettingsRequest) => apiPut('/shops/current/settings', changes);

/** Ends when the saved values have come back, so that a form never flashes the old ones. */
export const refreshShop = () => queryClient.invalidateQueries({ queryKey: ['shop'] });
