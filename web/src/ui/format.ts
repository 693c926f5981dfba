import * as dates from '@mirvo/domain/dates.ts';
import { currentLanguage } from '#platform/messages.ts';

// Dates in the interface language. A screen that shows texts is drawn again when the language changes, and so are these.

type Moment = string | null | undefined;

export const formatDate = (value: Moment) => dates.formatDate(value, currentLanguage());
export const formatDayMonth = (value: Moment) => dates.formatDayMonth(value, currentLanguage());
export const formatMonthYear = (month: string) => dates.formatMonthYear(`${month}-01`, currentLanguage());
export const formatTime = (value: Moment) => dates.formatTime(value, currentLanguage());
export const formatDateTime = (value: Moment) => dates.formatDateTime(value, currentLanguage());
export const formatDateOrBlank = (value: Moment) => dates.formatDateOrBlank(value, currentLanguage());

/** Joins the parts of a caption with middle dots, leaving out the empty ones. */
export const joinParts = (...parts: (string | false | null | undefined)[]) => parts.filter(Boolean).join(' · ');
