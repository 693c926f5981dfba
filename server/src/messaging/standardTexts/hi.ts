/*
 * Holds the standard Hindi wording for each kind of message, used by fillTemplate until a shop
 * stores its own. The Record type makes a missing kind a type error, but it does not look inside
 * the texts. Their placeholders must be kept equal to the English ones by hand, since setTemplate
 * checks only what a shop enters.
 */
import type { MessageTemplateKind } from '@mirvo/domain/messageTemplate.ts';

/**
 * Whole sentences stand in double brackets along with their danda, so an udhaar entry without a
 * due date loses the sentence 'भुगतान की पहली तारीख़' and leaves no stray mark behind.
 * Postpositions such as 'में' and 'से' are separate words after {shop}, which lets the name stand
 * as it is.
 */
export const hi: Record<MessageTemplateKind, string> = {
  BILL: 'नमस्ते[[ {name}]], {shop} से ख़रीदारी के लिए धन्यवाद। आपका बिल {number}, रक़म {amount}।[[ कुल बाक़ी: {balance}।]][[ {link}]]',
  ESTIMATE: 'नमस्ते[[ {name}]], {shop} का आपका एस्टिमेट {number} कुल {amount} का है।[[ {link}]]',
  RECEIPT: 'नमस्ते[[ {name}]], हमें {amount} मिल गए[[ (रसीद {number})]]।[[ बाक़ी: {balance}।]] धन्यवाद। – {shop}',
  UDHAAR_DUE:
    'नमस्ते[[ {name}]], याद दिलाना था कि {shop} में आपके {amount} बाक़ी हैं।[[ भुगतान की पहली तारीख़: {dueDate}।]] धन्यवाद।',
  ORDER_READY:
    'नमस्ते[[ {name}]], आपका ऑर्डर[[ {number}]][[ ({item})]] {shop} में आ गया है।[[ बाक़ी: {balance}।]] कृपया आकर ले जाएँ।',
  REPAIR_READY:
    'नमस्ते[[ {name}]], {shop} में आपकी मरम्मत[[ {number}]] हो गई है।[[ ख़र्च: {amount}।]][[ बाक़ी: {balance}।]] कृपया आकर ले जाएँ।',
  SIZE_BACK: 'नमस्ते[[ {name}]], आपने जो जोड़ी माँगी थी वह {shop} में फिर आ गई है।[[ {item}]][[ (साइज़ {size})]]',
  KIDS_SIZE_CHECK:
    'नमस्ते[[ {name}]], आपके बच्चे[[ ({child})]] के जूते का साइज़ जाँचने का समय हो गया है।[[ पिछला नाप {months} महीने पहले लिया था।]][[ पिछला साइज़: {size}।]] {shop} ज़रूर आएँ।',
  EXCHANGE_DONE:
    'नमस्ते[[ {name}]], {shop} में आपका एक्सचेंज[[ {number}]] हो गया है।[[ नई जोड़ी: {item}।]][[ क्रेडिट नोट में बाक़ी: {creditNote}।]] धन्यवाद।',
  CLAIM_UPDATE: 'नमस्ते[[ {name}]], {shop} में आपके क्लेम[[ {number}]][[ ({item})]] की स्थिति: {status}।',
  NEW_ARRIVAL: 'नमस्ते[[ {name}]], {shop} में नया माल आया है[[: {brand}]]![[ {message}]]',
  PARTY_STATEMENT:
    'नमस्ते[[ {name}]],[[ {asOn} तक]] {shop} में आपका बकाया {amount} है।[[ मियाद पार: {overdue}।]][[ {link}]]',
  ORDER_DISPATCHED:
    'नमस्ते[[ {name}]], {shop} ने आपका माल भेज दिया है[[ (बिल {number})]]।[[ जोड़ी: {pairs}।]][[ कार्टन: {cartons}।]][[ ट्रांसपोर्टर: {transporter}।]][[ LR नं.: {lrNo}।]]',
  BIRTHDAY: 'जन्मदिन मुबारक हो[[, {name}]]! {shop} की ओर से शुभकामनाएँ।',
  FESTIVAL: 'नमस्ते[[ {name}]], {message} – {shop}',
  DAY_CLOSE: '{shop}, {date} का हिसाब। बिक्री: {sales}।[[ बिल: {bills}।]][[ जोड़ी: {pairs}।]] नकद: {cash}।',
};
