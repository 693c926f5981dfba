/*
 * Holds the standard Bengali wording for each kind of message. fillTemplate takes a text from here
 * when the shop has stored none of its own for that kind in Bengali, and listTemplates shows it as
 * the default beside the shop's own. A change here therefore does not reach shops that use their
 * own text.
 */
import type { MessageTemplateKind } from '@mirvo/domain/messageTemplate.ts';

/**
 * The space belongs inside the double brackets with its placeholder: when a customer has no name,
 * the part ' {name}' goes as a whole and the greeting reads 'নমস্কার,' with no gap before the
 * comma. Case endings follow {shop} after a hyphen, as in '{shop}-এ', so any shop name fits in
 * unchanged.
 */
export const bn: Record<MessageTemplateKind, string> = {
  BILL: 'নমস্কার[[ {name}]], {shop} থেকে কেনাকাটার জন্য ধন্যবাদ। আপনার বিল {number}, মোট {amount}।[[ মোট বাকি: {balance}।]][[ {link}]]',
  ESTIMATE: 'নমস্কার[[ {name}]], {shop} থেকে আপনার এস্টিমেট {number}, মোট {amount}।[[ {link}]]',
  RECEIPT: 'নমস্কার[[ {name}]], আমরা {amount} পেয়েছি[[ (রসিদ {number})]]।[[ বাকি: {balance}।]] ধন্যবাদ। – {shop}',
  UDHAAR_DUE:
    'নমস্কার[[ {name}]], মনে করিয়ে দিচ্ছি, {shop}-এ আপনার {amount} বাকি আছে।[[ দেওয়ার প্রথম তারিখ: {dueDate}।]] ধন্যবাদ।',
  ORDER_READY:
    'নমস্কার[[ {name}]], আপনার অর্ডার[[ {number}]][[ ({item})]] {shop}-এ এসে গেছে।[[ বাকি: {balance}।]] দয়া করে এসে নিয়ে যান।',
  REPAIR_READY:
    'নমস্কার[[ {name}]], {shop}-এ আপনার মেরামতের কাজ[[ {number}]] হয়ে গেছে।[[ খরচ: {amount}।]][[ বাকি: {balance}।]] দয়া করে এসে নিয়ে যান।',
  SIZE_BACK: 'নমস্কার[[ {name}]], আপনি যে জোড়াটি চেয়েছিলেন সেটি {shop}-এ আবার এসেছে।[[ {item}]][[ (সাইজ {size})]]',
  KIDS_SIZE_CHECK:
    'নমস্কার[[ {name}]], আপনার সন্তানের[[ ({child})]] জুতোর মাপ দেখার সময় হয়েছে।[[ শেষ মাপ নেওয়া হয়েছিল {months} মাস আগে।]][[ আগের সাইজ: {size}।]] {shop}-এ আসুন।',
  EXCHANGE_DONE:
    'নমস্কার[[ {name}]], {shop}-এ আপনার জুতো বদলের কাজ[[ {number}]] হয়ে গেছে।[[ নতুন জোড়া: {item}।]][[ ক্রেডিট নোটে জমা: {creditNote}।]] ধন্যবাদ।',
  CLAIM_UPDATE: 'নমস্কার[[ {name}]], {shop}-এ আপনার ক্লেমের[[ {number}]][[ ({item})]] অবস্থা: {status}।',
  NEW_ARRIVAL: 'নমস্কার[[ {name}]], {shop}-এ নতুন স্টক এসেছে[[: {brand}]]![[ {message}]]',
  PARTY_STATEMENT:
    'নমস্কার[[ {name}]],[[ {asOn} পর্যন্ত]] {shop}-এ আপনার বকেয়া {amount}।[[ মেয়াদ পেরিয়েছে: {overdue}।]][[ {link}]]',
  ORDER_DISPATCHED:
    'নমস্কার[[ {name}]], {shop} আপনার মাল পাঠিয়ে দিয়েছে[[ (বিল {number})]]।[[ জোড়া: {pairs}।]][[ কার্টন: {cartons}।]][[ ট্রান্সপোর্টার: {transporter}।]][[ LR নং: {lrNo}।]]',
  BIRTHDAY: 'শুভ জন্মদিন[[, {name}]]! {shop}-এর পক্ষ থেকে শুভেচ্ছা।',
  FESTIVAL: 'নমস্কার[[ {name}]], {message} – {shop}',
  DAY_CLOSE: '{shop}, {date} তারিখের হিসাব। বিক্রি: {sales}।[[ বিল: {bills}।]][[ জোড়া: {pairs}।]] নগদ: {cash}।',
};
