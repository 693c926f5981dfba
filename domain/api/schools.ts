/*
 * Checks what a client sends to record a school, its shoes and its bookings, and types the
 * answers. Schools are saved first, shoes refer to articles, and both kinds of booking point to a
 * school's shoe by `schoolShoeId`. Bookings are then summed up as demand against stock, and the
 * order sheet lists pairs by size. Answer types are derived from the parsed requests, so a field
 * added to a request also reaches its answer.
 */
import { z } from 'zod';
import { BOOKING_STATUSES, SCHOOL_GENDERS, type BookingStatus } from '../crm.ts';
import { id, optionalText, orNull, ownId, requiredText } from './fields.ts';
import { payment } from './payments.ts';
import type { Sent } from './sent.ts';

export const schoolRequest = z.object({
  name: z.string().trim().max(120),
  contactName: optionalText(80),
  phone: optionalText(15),
  address: optionalText(300),
  classes: z.array(requiredText(20)).max(200).default([]),
  notes: optionalText(300),
});
export type SchoolFields = z.output<typeof schoolRequest>;

export interface School extends Sent<SchoolFields> {
  id: string;
}

export interface SchoolSummary extends Pick<School, 'id' | 'name' | 'contactName' | 'phone'> {
  active: boolean;
  shoes: number;
  bookedPairs: number;
}

export const schoolShoeRequest = z.object({
  articleId: id,
  colour: requiredText(40),
  gender: z.enum(SCHOOL_GENDERS).default('ALL'),
});
export type SchoolShoeFields = z.output<typeof schoolShoeRequest>;

export interface SchoolShoe extends SchoolShoeFields {
  id: string;
  articleNo: string;
  name: string;
  mrp: number;
  photo?: string | null;
  sizes: string[];
}

export interface SchoolView {
  school: School;
  shoes: SchoolShoe[];
}

/**
 * Shared by the booking of one pupil and of a whole class. Gender here is the pupils' and may be
 * null, while a shoe's own gender falls back to ALL.
 */
const bookingFields = z.object({
  id,
  season: optionalText(20),
  className: requiredText(20),
  gender: orNull(z.enum(['BOYS', 'GIRLS'])),
  schoolShoeId: id,
});

export const bookingRequest = bookingFields.extend({
  studentName: optionalText(80),
  size: requiredText(10),
  qty: z.int().min(1).max(99).default(1),
  parentPhone: optionalText(15),
  advance: z.array(payment).max(10).default([]),
});
export type BookingRequest = z.input<typeof bookingRequest>;
export type NewBooking = z.output<typeof bookingRequest>;

/**
 * Books counts by size instead of named pupils: `{ "5": 12, "6": 0 }` passes, since 0 is allowed
 * for a size that nobody takes.
 */
export const classBookingRequest = bookingFields.extend({
  id: ownId,
  sizes: z.record(requiredText(10), z.int().min(0).max(999)),
});
/**
 * The added `id` makes the sender supply one, whatever input `ownId` itself would accept.
 */
export type ClassBookingRequest = z.input<typeof classBookingRequest> & { id: string };
export type NewClassBooking = z.output<typeof classBookingRequest>;

/**
 * The request's `advance` is a list of payments and this one is a sum, so it is omitted first; the
 * two types could not be merged.
 */
export interface SchoolBooking extends Sent<Omit<NewBooking, 'advance'>> {
  colour: string;
  advance: number;
  /** What of it the customer has not spent, while the booking is open. */
  advanceLeft?: number;
  status: BookingStatus;
}

export const seasonQuery = z.object({ season: optionalText(20) });

/**
 * Without a status the list holds booked entries alone; ALL has to be asked for.
 */
export const bookingListQuery = seasonQuery.extend({
  status: z.enum([...BOOKING_STATUSES, 'ALL']).default('BOOKED'),
  className: optionalText(20),
  q: optionalText(200),
});

interface Demand {
  booked: number;
  stock: number;
  shortfall: number;
}

export interface SchoolShoeDemand extends Demand, Pick<SchoolShoe, 'articleId' | 'colour' | 'articleNo' | 'name'> {
  supplierName?: string | null;
  sizes: (Demand & { size: string })[];
  /** Only for one school. */
  byClass?: { className: string; sizes: Record<string, number>; total: number }[] | null;
}

export interface SchoolDemand extends Omit<Demand, 'stock'> {
  shoes: SchoolShoeDemand[];
}

/** Rates and values only for staff who may see cost, and where the article has one. */
export interface SchoolOrderSheet {
  school: Pick<School, 'name' | 'contactName' | 'phone'>;
  season?: string | null;
  date: string;
  lines: (Pick<SchoolShoeDemand, 'articleNo' | 'name' | 'colour' | 'supplierName'> & {
    sizes: { size: string; qty: number }[];
    pairs: number;
    cost?: number | null;
    value?: number | null;
  })[];
  pairs: number;
  value?: number | null;
}
