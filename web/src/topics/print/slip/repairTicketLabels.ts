/*
 * Holds the printed words of the repair ticket: captions, kinds of pair and standard services.
 * Each entry lists its texts in the order English, Hindi, Bengali, Tamil, Malayalam, and lookups
 * pick one by print language, so that order must be kept in every row. The captions build on the
 * words shared by slips, while the other two tables are keyed by codes that a ticket carries.
 */
import type { RepairPairType } from '@mirvo/domain/repair.ts';
import type { LabelTable } from '../labels.ts';
import { SLIP_LABELS } from './slipLabels.ts';

/**
 * The spread comes first, so a key repeated below it would replace the shared text for this ticket
 * alone. Captions such as 'no', 'date' and 'balance' come from SLIP_LABELS, and the ticket depends
 * on them staying there.
 */
export const REPAIR_TICKET_LABELS = {
  ...SLIP_LABELS,
  title: ['REPAIR JOB TICKET', 'मरम्मत जॉब टिकट', 'মেরামত জব টিকিট', 'பழுது வேலை சீட்டு', 'റിപ്പയർ ജോബ് ടിക്കറ്റ്'],
  promised: ['Ready by', 'तैयार होगी', 'তৈরি হবে', 'தயாராகும் நாள்', 'റെഡിയാകുന്നത്'],
  pair: ['Pair', 'जोड़ी', 'জুতো', 'ஜோடி', 'ജോഡി'],
  condition: ['Condition', 'हालत', 'অবস্থা', 'நிலை', 'അവസ്ഥ'],
  work: ['Work', 'काम', 'কাজ', 'வேலை', 'പണി'],
  charge: ['Charge', 'चार्ज', 'চার্জ', 'கட்டணம்', 'ചാർജ്'],
  estimate: ['Estimate', 'अंदाज़ा', 'আনুমানিক', 'மதிப்பீடு', 'ഏകദേശ തുക'],
  warranty: [
    'Under warranty — no charge',
    'वारंटी में — कोई चार्ज नहीं',
    'ওয়ারেন্টিতে — কোনো চার্জ নেই',
    'வாரண்டியில் — கட்டணம் இல்லை',
    'വാറന്റിയിൽ — ചാർജ് ഇല്ല',
  ],
  toReturn: ['To give back', 'लौटाना है', 'ফেরত দিতে হবে', 'திருப்பித் தர', 'തിരികെ കൊടുക്കാൻ'],
  claim: ['Claim no.', 'क्लेम नं.', 'ক্লেম নং', 'கிளெய்ம் எண்', 'ക്ലെയിം നമ്പർ'],
  gst: ['Charges include GST', 'चार्ज में GST शामिल है', 'চার্জে GST ধরা আছে', 'கட்டணத்தில் GST அடங்கும்', 'ചാർജിൽ GST ഉൾപ്പെടും'],
  keep: [
    'Please bring this slip to collect your pair.',
    'जोड़ी लेने आते समय यह पर्ची साथ लाएँ।',
    'জুতো নিতে আসার সময় এই স্লিপ আনবেন।',
    'ஜோடியை வாங்க வரும்போது இந்தச் சீட்டைக் கொண்டு வாருங்கள்.',
    'ജോഡി വാങ്ങാൻ വരുമ്പോൾ ഈ സ്ലിപ്പ് കൊണ്ടുവരൂ.',
  ],
  given: ['Given to', 'किसे दिया', 'যাকে দেওয়া হলো', 'கொடுத்தவர்', 'ഏൽപ്പിച്ചത്'],
} satisfies LabelTable;

/**
 * The type argument lets the compiler check these keys against the domain's kinds of pair. A code
 * that finds no entry at run time is printed as the code itself.
 */
export const PAIR_TYPE_NAMES = {
  SHOE: ['Shoes', 'जूते', 'জুতো', 'ஷூ', 'ഷൂ'],
  SPORTS: ['Sports shoes', 'स्पोर्ट्स शूज़', 'স্পোর্টস শু', 'ஸ்போர்ட்ஸ் ஷூ', 'സ്പോർട്സ് ഷൂ'],
  SANDAL: ['Sandals', 'सैंडल', 'স্যান্ডেল', 'சாண்டல்', 'സാൻഡൽ'],
  CHAPPAL: ['Chappals', 'चप्पल', 'চপ্পল', 'செருப்பு', 'ചെരുപ്പ്'],
  BOOT: ['Boots', 'बूट', 'বুট', 'பூட்', 'ബൂട്ട്'],
  HEELS: ['Heels', 'हील', 'হিল', 'ஹீல்ஸ்', 'ഹീൽസ്'],
  SCHOOL: ['School shoes', 'स्कूल शूज़', 'স্কুল শু', 'பள்ளி ஷூ', 'സ്കൂൾ ഷൂ'],
  BAG: ['Bag', 'बैग', 'ব্যাগ', 'பை', 'ബാഗ്'],
} satisfies LabelTable<RepairPairType>;

/**
 * The English texts are also compared with the name saved on a ticket. Rewording 'Polish' here
 * would stop tickets saved under that name from being translated, and they would print 'Polish' in
 * every language.
 */
export const REPAIR_SERVICE_NAMES = {
  SOLE_PASTE: ['Sole pasting', 'सोल चिपकाना', 'সোল লাগানো', 'சோல் ஒட்டுதல்', 'സോൾ ഒട്ടിക്കൽ'],
  STITCH: ['Stitching', 'सिलाई', 'সেলাই', 'தையல்', 'തയ്യൽ'],
  HEEL: ['Heel change', 'हील बदलना', 'হিল বদল', 'ஹீல் மாற்றம்', 'ഹീൽ മാറ്റൽ'],
  SOLE_CHANGE: ['Sole change', 'सोल बदलना', 'সোল বদল', 'சோல் மாற்றம்', 'സോൾ മാറ്റൽ'],
  POLISH: ['Polish', 'पॉलिश', 'পালিশ', 'பாலிஷ்', 'പോളിഷ്'],
  DEEP_CLEAN: ['Deep clean', 'पूरी सफ़ाई', 'ভালো করে পরিষ্কার', 'முழு சுத்தம்', 'മുഴുവൻ ക്ലീനിങ്'],
  COLOUR: ['Re-colour', 'दोबारा रंग', 'নতুন রং', 'மறு நிறம்', 'വീണ്ടും നിറം'],
  ZIP: ['Zip / buckle', 'ज़िप / बकल', 'চেন / বকলস', 'ஜிப் / பக்கிள்', 'സിപ്പ് / ബക്കിൾ'],
} satisfies LabelTable;
