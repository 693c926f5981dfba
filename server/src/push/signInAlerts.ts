/*
 * Turns an event at sign-in into an entry in the owner's history. The caller names the event and
 * the person or device, the table supplies topic and wording, and notifyOwner stores the result.
 */
import type { Scope } from '#core/database.ts';
import { shops } from '#core/shopRecords.ts';
import type { ShopServer } from '#core/shopServer.ts';
import { notifyOwner } from './notify.ts';

/**
 * Each event needs a body for each language a shop can choose, as the lookup has no fallback. `as
 * const` keeps the topics literal; as plain strings they would not fit notifyOwner.
 */
const ALERTS = {
  OUTSIDE_HOURS: {
    topic: 'LOGIN_OUTSIDE_HOURS',
    body: {
      en: 'Tried to log in outside their hours.',
      hi: 'अपने तय समय के बाहर लॉगिन की कोशिश की।',
      bn: 'নির্ধারিত সময়ের বাইরে লগইনের চেষ্টা করেছেন।',
      ta: 'அனுமதித்த நேரத்துக்கு வெளியே உள்நுழைய முயன்றார்.',
      ml: 'അനുവദിച്ച സമയത്തിന് പുറത്ത് ലോഗിൻ ചെയ്യാൻ ശ്രമിച്ചു.',
    },
  },
  LOCKED: {
    topic: 'SECURITY',
    body: {
      en: 'Login is locked after too many wrong PINs.',
      hi: 'कई बार गलत PIN डालने से लॉगिन लॉक है।',
      bn: 'বারবার ভুল PIN দেওয়ায় লগইন লক হয়েছে।',
      ta: 'பல முறை தவறான PIN உள்ளிட்டதால் உள்நுழைவு பூட்டப்பட்டது.',
      ml: 'പലതവണ തെറ്റായ PIN നൽകിയതിനാൽ ലോഗിൻ ലോക്കായി.',
    },
  },
  NEW_DEVICE: {
    topic: 'SECURITY',
    body: {
      en: 'A new device has joined the shop.',
      hi: 'दुकान में नया डिवाइस जुड़ा है।',
      bn: 'দোকানে নতুন ডিভাইস যুক্ত হয়েছে।',
      ta: 'கடையில் புதிய சாதனம் சேர்க்கப்பட்டது.',
      ml: 'കടയിൽ പുതിയ ഉപകരണം ചേർത്തു.',
    },
  },
} as const;

/** Alerts the owner, in the shop's language, to what happened before anybody was signed in. `name` is the person or device. */
export function alertAtSignIn(server: ShopServer, shop: Scope, event: keyof typeof ALERTS, name: string): void {
  const { topic, body } = ALERTS[event];
  // No `ShopContext` exists yet, so its `now` and `emit` are made up here from the server's clock
  // and its announcements to this shop.
  notifyOwner({ ...shop, now: server.now().toISOString(), emit: (news) => server.announce(shop.id, news, {}) }, topic, {
    title: name,
    body: body[shops.get(shop, shop.id).settings.language],
  });
}
