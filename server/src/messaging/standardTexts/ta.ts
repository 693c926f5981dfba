/*
 * Holds the standard Tamil wording for each kind of message, which fillTemplate uses where a shop
 * has not stored its own. The names in braces are keys that the senders fill, such as {lrNo} or
 * {creditNote}, and must not be translated. A new placeholder belongs in the English text too,
 * because the list offered to shops is read from there.
 */
import type { MessageTemplateKind } from '@mirvo/domain/messageTemplate.ts';

/**
 * The ending goes on the word for shop, as in '{shop} கடையில்' or '{shop} கடைக்கு', so the name is
 * inserted unchanged. The balance of an ordered pair is in double brackets because it is not
 * always known; a shop's own text that has {balance} outside brackets gets a dash there from
 * fillTemplate, not a zero amount.
 */
export const ta: Record<MessageTemplateKind, string> = {
  BILL: 'வணக்கம்[[ {name}]], {shop} கடையில் வாங்கியதற்கு நன்றி. உங்கள் பில் {number}, தொகை {amount}.[[ மொத்த பாக்கி: {balance}.]][[ {link}]]',
  ESTIMATE: 'வணக்கம்[[ {name}]], {shop} கடையின் உங்கள் மதிப்பீடு {number}, தொகை {amount}.[[ {link}]]',
  RECEIPT: 'வணக்கம்[[ {name}]], {amount} பெற்றுக்கொண்டோம்[[ (ரசீது {number})]].[[ பாக்கி: {balance}.]] நன்றி. – {shop}',
  UDHAAR_DUE:
    'வணக்கம்[[ {name}]], {shop} கடையில் {amount} பாக்கி உள்ளதை நினைவூட்டுகிறோம்.[[ முதலில் செலுத்த வேண்டிய தேதி: {dueDate}.]] நன்றி.',
  ORDER_READY:
    'வணக்கம்[[ {name}]], உங்கள் ஆர்டர்[[ {number}]][[ ({item})]] {shop} கடைக்கு வந்துவிட்டது.[[ பாக்கி: {balance}.]] வந்து பெற்றுக்கொள்ளுங்கள்.',
  REPAIR_READY:
    'வணக்கம்[[ {name}]], {shop} கடையில் உங்கள் பழுது வேலை[[ {number}]] முடிந்துவிட்டது.[[ கட்டணம்: {amount}.]][[ பாக்கி: {balance}.]] வந்து பெற்றுக்கொள்ளுங்கள்.',
  SIZE_BACK: 'வணக்கம்[[ {name}]], நீங்கள் கேட்ட ஜோடி {shop} கடையில் மீண்டும் வந்துள்ளது.[[ {item}]][[ (அளவு {size})]]',
  KIDS_SIZE_CHECK:
    'வணக்கம்[[ {name}]], உங்கள் குழந்தையின்[[ ({child})]] காலணி அளவைப் பார்க்கும் நேரம் இது.[[ கடைசியாக {months} மாதங்களுக்கு முன் அளந்தோம்.]][[ முந்தைய அளவு: {size}.]] {shop} கடைக்கு வாருங்கள்.',
  EXCHANGE_DONE:
    'வணக்கம்[[ {name}]], {shop} கடையில் உங்கள் எக்ஸ்சேஞ்ச்[[ {number}]] முடிந்தது.[[ புதிய ஜோடி: {item}.]][[ கிரெடிட் நோட் இருப்பு: {creditNote}.]] நன்றி.',
  CLAIM_UPDATE: 'வணக்கம்[[ {name}]], {shop} கடையில் உங்கள் கிளெய்ம்[[ {number}]][[ ({item})]] நிலை: {status}.',
  NEW_ARRIVAL: 'வணக்கம்[[ {name}]], {shop} கடையில் புதிய சரக்கு வந்துள்ளது[[: {brand}]]![[ {message}]]',
  PARTY_STATEMENT:
    'வணக்கம்[[ {name}]],[[ {asOn} வரை]] {shop} கடையில் உங்கள் நிலுவை {amount}.[[ தவணை கடந்தது: {overdue}.]][[ {link}]]',
  ORDER_DISPATCHED:
    'வணக்கம்[[ {name}]], {shop} உங்கள் சரக்கை அனுப்பிவிட்டது[[ (பில் {number})]].[[ ஜோடி: {pairs}.]][[ அட்டைப்பெட்டி: {cartons}.]][[ டிரான்ஸ்போர்ட்: {transporter}.]][[ LR எண்: {lrNo}.]]',
  BIRTHDAY: 'பிறந்தநாள் வாழ்த்துகள்[[, {name}]]! அன்புடன் {shop}.',
  FESTIVAL: 'வணக்கம்[[ {name}]], {message} – {shop}',
  DAY_CLOSE: '{shop}, {date} நாள் முடிவு. விற்பனை: {sales}.[[ பில்கள்: {bills}.]][[ ஜோடி: {pairs}.]] பணம்: {cash}.',
};
