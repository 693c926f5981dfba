/*
 * Gives repair jobs their display texts and status tones. Codes are looked up in the message
 * catalogue, while `repairItemText` joins the parts of one item into a single line.
 */
import type { RepairJob } from '@mirvo/domain/api/repair.ts';
import { REPAIR_PRESETS, type RepairStatus } from '@mirvo/domain/repair.ts';
import { t } from '#platform/messages.ts';
import { colourLabel, namedSize } from '#topics/footwear/labels.ts';
import { translateCodeOrWords } from '#ui/codeLabels.ts';
import { joinParts } from '#ui/format.ts';
import type { Tone } from '#ui/tones.ts';

const STATUS_TONES: Record<RepairStatus, Tone> = {
  RECEIVED: 'accent',
  IN_WORK: 'warning',
  READY: 'success',
  DELIVERED: 'default',
  CANCELLED: 'error',
};

export const repairStatusTone = (status: RepairStatus): Tone => STATUS_TONES[status];

/** A preset reads in the user's language until the shop renames it. */
export function repairServiceLabel({ code, name }: { code: string | null; name: string }): string {
  // Both must match, so a service with a preset's code but another name, or with no code, shows
  // its own name.
  const preset = REPAIR_PRESETS.find((service) => service.code === code && service.name === name);
  return preset ? t(`repair.svc.${preset.code}`) : name;
}

export const repairPairTypeLabel = (pairType: string | null): string =>
  translateCodeOrWords('repair.pairType', pairType);

export function repairItemText({
  pairType,
  brand,
  colour,
  size,
}: Pick<RepairJob, 'pairType' | 'brand' | 'colour' | 'size'>): string {
  // `size &&` passes a null or empty size on as it is, so `namedSize` is called only with a real
  // one.
  return joinParts(repairPairTypeLabel(pairType), brand, colourLabel(colour), size && namedSize(size));
}
