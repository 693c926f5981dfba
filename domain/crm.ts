export const FAMILY_RELATIONS = ['SELF', 'WIFE', 'HUSBAND', 'SON', 'DAUGHTER', 'FATHER', 'MOTHER', 'OTHER'] as const;

export const MEMBER_GENDERS = ['MEN', 'WOMEN', 'BOYS', 'GIRLS'] as const;

/** The steps of an order, in their order. A cancelled one stands outside them. */
export const SPECIAL_ORDER_STATUSES = ['OPEN', 'ORDERED', 'ARRIVED', 'DELIVERED'] as const;
export type SpecialOrderStatus = (typeof SPECIAL_ORDER_STATUSES)[number] | 'CANCELLED';

export const isSpecialOrderOpen = (status: SpecialOrderStatus) => status !== 'DELIVERED' && status !== 'CANCELLED';
export const OPEN_ORDER_STATUSES = SPECIAL_ORDER_STATUSES.filter(isSpecialOrderOpen);

export const SCHOOL_GENDERS = ['ALL', 'BOYS', 'GIRLS'] as const;
export type SchoolGender = (typeof SCHOOL_GENDERS)[number];

export const BOOKING_STATUSES = ['BOOKED', 'DELIVERED', 'CANCELLED'] as const;
export type BookingStatus = (typeof BOOKING_STATUSES)[number];
