/*
 * Turns the code of a claim's state into a phrase in the reader's language, to be set into a
 * message. The phrases are a fixed table, looked up by code and then by language.
 */
import type { ClaimNews } from '@mirvo/domain/claims.ts';
import type { LanguageCode } from '@mirvo/domain/languages.ts';

/**
 * The nested `Record` types make the compiler ask for a phrase in each language as soon as a state
 * or a language is added.
 */
const CLAIM_NEWS: Record<ClaimNews, Record<LanguageCode, string>> = {
  RECEIVED: { en: 'we have received it', hi: 'हमें मिल गया है', bn: 'আমরা পেয়েছি', ta: 'பெறப்பட்டது', ml: 'ലഭിച്ചു' },
  SENT_TO_SUPPLIER: {
    en: 'the pair has been sent to the supplier',
    hi: 'जोड़ी सप्लायर को भेज दी गई है',
    bn: 'জোড়াটি সাপ্লায়ারকে পাঠানো হয়েছে',
    ta: 'ஜோடி சப்ளையருக்கு அனுப்பப்பட்டது',
    ml: 'ജോഡി സപ്ലയർക്ക് അയച്ചു',
  },
  REPLACED: {
    en: 'the pair has been replaced',
    hi: 'जोड़ी बदल दी गई है',
    bn: 'জোড়াটি বদলে দেওয়া হয়েছে',
    ta: 'ஜோடி மாற்றித் தரப்பட்டது',
    ml: 'ജോഡി മാറ്റി നൽകി',
  },
  REPAIRED: {
    en: 'the repair is free of charge',
    hi: 'मरम्मत मुफ़्त है',
    bn: 'মেরামত বিনামূল্যে',
    ta: 'பழுதுபார்ப்பு இலவசம்',
    ml: 'റിപ്പയർ സൗജന്യമാണ്',
  },
  CREDITED: {
    en: 'the amount has been credited to you',
    hi: 'रकम आपके नाम जमा कर दी गई है',
    bn: 'টাকা আপনার নামে জমা করা হয়েছে',
    ta: 'தொகை உங்களுக்கு வரவு வைக்கப்பட்டது',
    ml: 'തുക നിങ്ങളുടെ പേരിൽ വരവ് വെച്ചു',
  },
  REJECTED: {
    en: 'we could not accept it',
    hi: 'हम इसे मंज़ूर नहीं कर सके',
    bn: 'আমরা এটি মঞ্জুর করতে পারিনি',
    ta: 'ஏற்க இயலவில்லை',
    ml: 'സ്വീകരിക്കാനായില്ല',
  },
};

/** The client names a claim's state by its code, since only the server knows the language of the message. */
export function claimNewsText(code: string | undefined, language: LanguageCode): string | undefined {
  // A code without an entry comes back unchanged, and undefined stays undefined. 'REPLACED' in
  // English gives 'the pair has been replaced', while 'other' gives 'other'. Comparing the table's
  // own entries also keeps a word such as 'toString' from matching an inherited property.
  return Object.entries(CLAIM_NEWS).find(([known]) => known === code)?.[1][language] ?? code;
}
