import type { FamilyMember } from '@mirvo/domain/api/family.ts';
import type { School, SchoolBooking, SchoolShoeFields } from '@mirvo/domain/api/schools.ts';
import type { SpecialOrder } from '@mirvo/domain/api/specialOrders.ts';
import { collection } from '#core/collection.ts';

export interface StoredFamilyMember extends Required<Omit<FamilyMember, 'ageYears' | 'ageGroup'>> {
  lastRemindedOn: string | null;
}

export const familyMembers = collection<StoredFamilyMember>('familyMembers', {
  what: 'familyMember',
  indexes: ['customerId'],
});

export interface StoredSpecialOrder extends Required<
  Omit<SpecialOrder, 'total' | 'balance' | 'supplierName' | 'inStockNow' | 'stockQty' | 'stockVariants'>
> {
  /** The moment of `date`, which tells the order's own bill from others of that day. */
  takenAt?: string;
  /** Of the advance, as the order was cancelled: what was left and not refunded. */
  advanceKept?: number;
}

export const specialOrders = collection<StoredSpecialOrder>('specialOrders', {
  what: 'specialOrder',
  indexes: ['status', 'customerId'],
});

export interface StoredSchool extends School {
  active: boolean;
}

export const schools = collection<StoredSchool>('schools', { what: 'school' });

export const schoolShoes = collection<SchoolShoeFields & { id: string; schoolId: string }>('schoolShoes', {
  what: 'schoolShoe',
  indexes: ['schoolId'],
});

export interface StoredBooking extends Required<Omit<SchoolBooking, 'advanceLeft'>> {
  schoolId: string;
  articleId: string;
  date: string;
  /** The parent, once there is an advance to keep for them. */
  customerId: string | null;
  customerName: string | null;
}

export const schoolBookings = collection<StoredBooking>('schoolBookings', {
  what: 'booking',
  indexes: ['schoolId', 'customerId'],
});
