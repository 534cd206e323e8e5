/*
 * Holds the texts that Dutch says itself; English shows for the others.
 */
import type { Translation } from './translator'

/**
 * Unlike the scarcely translated languages, `nl` is among those that `matchLanguage` picks for a
 * device.
 */
export default {
  _lang_: 'Nederlands',
  fetchingAsApObject: 'Ophalen vanuit de Fediverse',
  renotedBy: 'Hergedeeld door {user}',
  instance: 'Server',
  timeline: 'Tijdlijn',
  mentions: 'Vermeldingen',
  directNotes: 'Directe notities',
  note: 'Notitie',
  notes: 'Notities',
  following: 'Volgend',
  followers: 'Volgers',
  renote: 'Herdelen',
  unrenote: 'Stop herdelen',
  pinnedNote: 'Vastgemaakte notitie',
  reaction: 'Reacties',
  instanceInfo: 'Serverinformatie',
  explore: 'Verkennen',
  home: 'Startpagina',
  drive: 'Schijf',
  aboutPruffo: 'Over Orvane',
} satisfies Translation
