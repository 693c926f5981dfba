import type { LanguageCode } from '@mirvo/domain/languages.ts';

// Whoever hands Mirvo out to shops fills in these two.

/** The WhatsApp number that answers calls for help. Without one the page says to ask whoever set Mirvo up. */
export const SUPPORT_NUMBER: string = '';

export const HELP_VIDEOS: HelpVideo[] = [];

export interface HelpVideo {
  url: string;
  title: { en: string } & Partial<Record<LanguageCode, string>>;
  minutes?: number;
}
