/*
 * Holds the standard Malayalam wording for each kind of message, the fallback when a shop has no
 * text of its own under an id such as 'BILL/ml'. Values are filled in by name, not by position, so
 * a sentence may order its placeholders as the language needs: the statement has {asOn} before
 * {shop}, while the English one has it after.
 */
import type { MessageTemplateKind } from '@mirvo/domain/messageTemplate.ts';

/**
 * Mostly the word for shop after {shop} takes the case ending, as in '{shop} കടയിൽ', so the name
 * itself need not be inflected. Parts that can be missing stay in double brackets: a statement
 * with nothing overdue gets an empty {overdue} from sendMessage, and its sentence should go with
 * its label.
 */
export const ml: Record<MessageTemplateKind, string> = {
  BILL: 'നമസ്കാരം[[ {name}]], {shop} കടയിൽ നിന്ന് വാങ്ങിയതിന് നന്ദി. നിങ്ങളുടെ ബിൽ {number}, തുക {amount}.[[ ആകെ ബാക്കി: {balance}.]][[ {link}]]',
  ESTIMATE: 'നമസ്കാരം[[ {name}]], {shop} നൽകുന്ന എസ്റ്റിമേറ്റ് {number}, തുക {amount}.[[ {link}]]',
  RECEIPT: 'നമസ്കാരം[[ {name}]], {amount} ലഭിച്ചു[[ (രസീത് {number})]].[[ ബാക്കി: {balance}.]] നന്ദി. – {shop}',
  UDHAAR_DUE:
    'നമസ്കാരം[[ {name}]], {shop} കടയിൽ {amount} അടയ്ക്കാനുണ്ടെന്ന് ഓർമ്മിപ്പിക്കുന്നു.[[ ആദ്യം അടയ്ക്കേണ്ട തീയതി: {dueDate}.]] നന്ദി.',
  ORDER_READY:
    'നമസ്കാരം[[ {name}]], നിങ്ങളുടെ ഓർഡർ[[ {number}]][[ ({item})]] {shop} കടയിൽ എത്തി.[[ ബാക്കി: {balance}.]] ദയവായി വന്ന് വാങ്ങുക.',
  REPAIR_READY:
    'നമസ്കാരം[[ {name}]], {shop} കടയിൽ നിങ്ങളുടെ റിപ്പയർ[[ {number}]] പൂർത്തിയായി.[[ ചാർജ്: {amount}.]][[ ബാക്കി: {balance}.]] ദയവായി വന്ന് വാങ്ങുക.',
  SIZE_BACK: 'നമസ്കാരം[[ {name}]], നിങ്ങൾ ചോദിച്ച ജോഡി {shop} കടയിൽ വീണ്ടും എത്തി.[[ {item}]][[ (സൈസ് {size})]]',
  KIDS_SIZE_CHECK:
    'നമസ്കാരം[[ {name}]], നിങ്ങളുടെ കുട്ടിയുടെ[[ ({child})]] ഷൂ സൈസ് നോക്കാൻ സമയമായി.[[ അവസാനം അളന്നത് {months} മാസം മുമ്പാണ്.]][[ മുമ്പത്തെ സൈസ്: {size}.]] {shop} സന്ദർശിക്കൂ.',
  EXCHANGE_DONE:
    'നമസ്കാരം[[ {name}]], {shop} കടയിൽ നിങ്ങളുടെ എക്സ്ചേഞ്ച്[[ {number}]] പൂർത്തിയായി.[[ പുതിയ ജോഡി: {item}.]][[ ക്രെഡിറ്റ് നോട്ട് ബാക്കി: {creditNote}.]] നന്ദി.',
  CLAIM_UPDATE: 'നമസ്കാരം[[ {name}]], {shop} കടയിലെ നിങ്ങളുടെ ക്ലെയിമിന്റെ[[ {number}]][[ ({item})]] സ്ഥിതി: {status}.',
  NEW_ARRIVAL: 'നമസ്കാരം[[ {name}]], {shop} കടയിൽ പുതിയ സ്റ്റോക്ക് എത്തി[[: {brand}]]![[ {message}]]',
  PARTY_STATEMENT:
    'നമസ്കാരം[[ {name}]],[[ {asOn} വരെ]] {shop} കടയിൽ നിങ്ങളുടെ കുടിശ്ശിക {amount} ആണ്.[[ കാലാവധി കഴിഞ്ഞത്: {overdue}.]][[ {link}]]',
  ORDER_DISPATCHED:
    'നമസ്കാരം[[ {name}]], {shop} നിങ്ങളുടെ ചരക്ക് അയച്ചു[[ (ബിൽ {number})]].[[ ജോഡി: {pairs}.]][[ കാർട്ടൺ: {cartons}.]][[ ട്രാൻസ്പോർട്ടർ: {transporter}.]][[ LR നമ്പർ: {lrNo}.]]',
  BIRTHDAY: 'ജന്മദിനാശംസകൾ[[, {name}]]! സ്നേഹപൂർവം {shop}.',
  FESTIVAL: 'നമസ്കാരം[[ {name}]], {message} – {shop}',
  DAY_CLOSE: '{shop}, {date} ദിവസക്കണക്ക്. വിൽപ്പന: {sales}.[[ ബില്ലുകൾ: {bills}.]][[ ജോഡി: {pairs}.]] പണം: {cash}.',
};
