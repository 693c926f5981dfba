/*
 * Adds the customers and suppliers of the sample shop, and makes the phone numbers, tax numbers
 * and payments that the monthly plans use as well. Numbers are built from a serial, so callers
 * keep to separate ranges: customers 101 to 124, suppliers 201 to 203, and wholesale from 400.
 */
import { createCustomerRequest } from '@mirvo/domain/api/customers.ts';
import type { Payment } from '@mirvo/domain/api/payments.ts';
import { saveSupplierRequest } from '@mirvo/domain/api/suppliers.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { createCustomer } from '#customers/saveCustomer.ts';
import { saveSupplier } from '#suppliers/saveSupplier.ts';

/**
 * The split takes the line breaks along with the commas, so the names come out clean.
 */
const CUSTOMERS = `Anita Nair, Rahul Verma, Fatima Ansari, Suresh Pillai, Meena Iyer, Joseph Mathew, Kavita Joshi,
  Imran Qureshi, Deepa Menon, Arjun Reddy, Sunita Das, Harpreet Gill, Lakshmi Rao, Vikram Patil, Nasreen Ali,
  Manoj Tiwari, Priya Sen, George Kurian, Rekha Yadav, Sanjay Ghosh, Divya Shetty, Farhan Mirza, Geeta Kulkarni,
  Naveen Gowda`.split(/,\s+/);

/** Numbers that are plainly made up. */
export const phoneNumber = (serial: number) => String(90_000_00000 + serial);
/**
 * State code 09 and serial 1 give 09ZZZFZ1001Z1Z0. Serials below 9000 keep the length at 15.
 */
export const gstinOf = (stateCode: string, serial: number) => `${stateCode}ZZZFZ${1000 + serial}Z1Z0`;

export const paidBy = (mode: Payment['mode'], amount: number): Payment[] => [{ mode, amount }];

export function addCustomers(shop: ShopContext) {
  return CUSTOMERS.map((name, index) => {
    // Birth dates lie 337 days apart, which spreads the customers from about 24 to 46 years old
    // and their birthdays over the year.
    const dob = addDays(shop.today, -9000 - index * 337);
    const fields = { name, phone: phoneNumber(101 + index), city: shop.profile.city, dob, whatsappOptIn: true };
    return createCustomer(shop, createCustomerRequest.parse(fields));
  });
}

export type SampleSuppliers = ReturnType<typeof addSuppliers>;

export function addSuppliers(shop: ShopContext) {
  const add = (serial: number, name: string, city: string | null, stateCode: string, creditDays: number) => {
    const numbers = { phone: phoneNumber(200 + serial), gstin: gstinOf(stateCode, serial) };
    return saveSupplier(shop, saveSupplierRequest.parse({ name, city, stateCode, creditDays, ...numbers })).id;
  };
  // The local supplier shares the shop's city and state, and falls back to 27 because its tax
  // number needs a state code.
  const { city, stateCode } = shop.profile;
  return {
    leather: add(1, 'Yamuna Kinara Leathers', 'Agra', '09', 15),
    sports: add(2, 'Tezpaon Sports Agencies', 'Bahadurgarh', '06', 30),
    local: add(3, 'Three Lamps Footwear Agency', city, stateCode ?? '27', 10),
  };
}
