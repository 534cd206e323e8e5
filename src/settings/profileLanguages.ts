/**
 * Builds the list of languages for a profile once, when the module loads. This text is split at
 * white space into codes, and each gets its name from `names` or else from `nativeName`; the pairs
 * are then sorted by name. Without `trim` the line breaks at both ends would yield empty codes. A
 * new code can stand anywhere here, as its place doesn't decide the order.
 */
const codes = `
  ach ady af af-NA af-ZA ak ar ar-AR ar-MA ar-SA ay-BO az az-AZ be-BY bg bg-BG bn bn-IN bn-BD br bs-BA ca ca-ES
  cak ck-US cs cs-CZ cy cy-GB da da-DK de de-AT de-DE de-CH dsb el el-GR en en-GB en-AU en-CA en-IE en-IN en-PI
  en-SG en-UD en-US en-ZA en@pirate eo eo-EO es es-AR es-419 es-CL es-CO es-EC es-ES es-LA es-NI es-MX es-US
  es-VE et et-EE eu eu-ES fa fa-IR fb-LT ff fi fi-FI fo fo-FO fr fr-CA fr-FR fr-BE fr-CH fy-NL ga ga-IE gd gl
  gl-ES gn-PY gu-IN gv gx-GR he he-IL hi hi-IN hr hr-HR hsb ht hu hu-HU hy hy-AM id id-ID is is-IS it it-IT ja
  ja-JP jv-ID ka-GE kk-KZ km kl km-KH kab kn kn-IN ko ko-KR ku-TR kw la la-VA lb li-NL lt lt-LT lv lv-LV mai
  mg-MG mk mk-MK ml ml-IN mn-MN mr mr-IN ms ms-MY mt mt-MT my no nb nb-NO ne ne-NP nl nl-BE nl-NL nn-NO oc or-IN
  pa pa-IN pl pl-PL ps-AF pt pt-BR pt-PT qu-PE rm-CH ro ro-RO ru ru-RU sa-IN se-NO sh si-LK sk sk-SK sl sl-SI
  so-SO sq sq-AL sr sr-RS su sv sv-SE sw sw-KE ta ta-IN te te-IN tg tg-TJ th th-TH fil tlh tr tr-TR tt-RU uk
  uk-UA ur ur-PK uz uz-UZ vi vi-VN xh-ZA yi yi-DE zh zh-Hans zh-Hant zh-CN zh-HK zh-SG zh-TW zu-ZA
`.trim().split(/\s+/)

/** Where the browser has no name, or not the one that people look for. */
const names: Record<string, string> = {
  'ach': 'Lwo',
  'ady': 'Адыгабзэ',
  'ar-AR': 'العربية',
  'cak': 'Kaqchikel',
  'ck-US': 'ᏣᎳᎩ',
  'dsb': 'Dolnoserbšćina',
  'en': 'English',
  'en-US': 'English (US)',
  'en-GB': 'English (UK)',
  'en-PI': 'English (Pirate)',
  'en@pirate': 'English (Pirate)',
  'en-UD': 'English (Upside Down)',
  'eo-EO': 'Esperanto',
  'es-LA': 'español (Latinoamérica)',
  'fb-LT': 'Leet Speak',
  'ff': 'Pulaar',
  'gv': 'Gaelg',
  'gx-GR': 'Ἑλληνικὴ ἀρχαία',
  'hsb': 'Hornjoserbšćina',
  'kab': 'Taqbaylit',
  'kl': 'Kalaallisut',
  'kw': 'Kernewek',
  'li-NL': 'Limburgs',
  'se-NO': 'Davvisámegiella',
  'tlh': 'tlhIngan-Hol',
  'zh-Hans': '中文简体',
  'zh-Hant': '中文繁體',
}

/** The languages that a profile can name, as code and native name, in the order of the names. */
export const profileLanguages = codes
  .map(code => [code, names[code] ?? nativeName(code)] as const)
  .sort(([, one], [, other]) => one.localeCompare(other))

/**
 * Must stay a function declaration: `profileLanguages` calls it further up while the module loads,
 * where a `const` would not be set yet.
 */
function nativeName(code: string) {
  try {
    // Asks for the language's name in that language itself, so 'de' gives 'Deutsch'.
    return new Intl.DisplayNames([code], { type: 'language' }).of(code) ?? code
  }
  catch {
    // `Intl.DisplayNames` throws a RangeError for a malformed tag. The code then serves as the
    // name, and the module still loads.
    return code
  }
}
