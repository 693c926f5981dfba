import type { MessageTemplateKind } from '@mirvo/domain/messageTemplate.ts';

/** The placeholders of these texts are the ones that a shop's own text of the same kind may use. */
export const en: Record<MessageTemplateKind, string> = {
  BILL: 'Hello[[ {name}]], thank you for shopping at {shop}. Your bill {number} is for {amount}.[[ Total balance due: {balance}.]][[ {link}]]',
  ESTIMATE: 'Hello[[ {name}]], your estimate {number} from {shop} comes to {amount}.[[ {link}]]',
  RECEIPT:
    'Hello[[ {name}]], we have received {amount}[[ (receipt {number})]].[[ Balance due: {balance}.]] Thank you. – {shop}',
  UDHAAR_DUE:
    'Hello[[ {name}]], a gentle reminder that your balance at {shop} is {amount}.[[ First due date: {dueDate}.]] Thank you.',
  ORDER_READY:
    'Hello[[ {name}]], your order[[ {number}]][[ ({item})]] has arrived at {shop}.[[ Balance due: {balance}.]] Please come and collect it.',
  REPAIR_READY:
    'Hello[[ {name}]], your repair[[ {number}]] is ready at {shop}.[[ Charge: {amount}.]][[ Balance due: {balance}.]] Please come and collect it.',
  SIZE_BACK: 'Hello[[ {name}]], the pair you asked for is back in stock at {shop}.[[ {item}]][[ (size {size})]]',
  KIDS_SIZE_CHECK:
    "Hello[[ {name}]], it is time to check your child's shoe size[[ ({child})]].[[ It was last measured {months} months ago.]][[ Last size: {size}.]] Do visit {shop}.",
  EXCHANGE_DONE:
    'Hello[[ {name}]], your exchange[[ {number}]] at {shop} is done.[[ New pair: {item}.]][[ Credit note balance: {creditNote}.]] Thank you.',
  CLAIM_UPDATE: 'Hello[[ {name}]], an update on your claim[[ {number}]][[ ({item})]] at {shop}: {status}.',
  NEW_ARRIVAL: 'Hello[[ {name}]], new stock has arrived at {shop}[[: {brand}]]![[ {message}]]',
  PARTY_STATEMENT:
    'Hello[[ {name}]], your outstanding balance with {shop}[[ as on {asOn}]] is {amount}.[[ Overdue: {overdue}.]][[ {link}]]',
  ORDER_DISPATCHED:
    'Hello[[ {name}]], {shop} has sent your goods[[ (bill {number})]].[[ Pairs: {pairs}.]][[ Cartons: {cartons}.]][[ Transporter: {transporter}.]][[ LR no.: {lrNo}.]]',
  BIRTHDAY: 'Happy birthday[[, {name}]]! Best wishes from {shop}.',
  FESTIVAL: 'Hello[[ {name}]], {message} – {shop}',
  DAY_CLOSE: '{shop}, day close of {date}. Sales: {sales}.[[ Bills: {bills}.]][[ Pairs: {pairs}.]] Cash: {cash}.',
};
