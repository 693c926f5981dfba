import { collection } from '#core/collection.ts';

/** Stands under the shop's id while it holds sample data, and names what that added to the lists that clearing keeps. */
export const samples = collection<{ id: string; addedIds: string[] }>('samples');
