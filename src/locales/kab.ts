/*
 * Holds the texts that exist in Kabyle, in the same nested sections as the English catalogue. A
 * section may name just some of its texts.
 */
import type { Translation } from './translator'

/**
 * `satisfies` refuses a key that English lacks, or a text where English has a section. A device
 * set to `kab` still gets `en-US` from `matchLanguage`; these texts load when `loadLanguage` is
 * given the code itself.
 */
export default {
  _lang_: 'Taqbaylit',
  notifications: 'Ilɣuyen',
  settings: 'Iɣewwaṛen',
  otherSettings: 'Iɣewwaren nniḍen',
  profile: 'Amaɣnu',
  delete: 'Kkes',
  reply: 'Err',
  loadMore: 'Wali ugar',
  showMore: 'Wali ugar',
  youGotNewFollower: 'Yeṭṭafaṛ-ik·em-id',
  files: 'Ifuyla',
  lists: 'Tibdarin',
  following: 'Ig ṭṭafaṛ',
  followers: 'Imeḍfaṛen',
  followsYou: 'Yeṭṭafaṛ-ik·em-id',
  follow: 'Ḍfeṛ',
  remove: 'Kkes',
  userList: 'Tibdarin',
  securityKey: 'Tasarutt n tɣellist',
  plugins: 'Izegrar',
  accounts: 'Imiḍan',
  file: 'Ifuyla',
  account: 'Imiḍan',
  _sfx: {
    notification: 'Ilɣuyen',
  },
  _widgets: {
    notifications: 'Ilɣuyen',
  },
  _cw: {
    show: 'Wali ugar',
  },
  _visibility: {
    followers: 'Imeḍfaṛen',
  },
  _exportOrImport: {
    followingList: 'Ig ṭṭafaṛ',
    muteList: 'Sgugem',
    blockingList: 'Seḥbes',
    userLists: 'Tibdarin',
  },
  _pages: {
    contents: 'Agbur',
    fontSerif: 'Serif',
    fontSansSerif: 'Sans Serif',
    contentBlocks: 'Agbur',
  },
  _notification: {
    _types: {
      follow: 'Ig ṭṭafaṛ',
      mention: 'Bder',
    },
  },
  _deck: {
    _columns: {
      notifications: 'Ilɣuyen',
      list: 'Tibdarin',
    },
  },
} satisfies Translation
