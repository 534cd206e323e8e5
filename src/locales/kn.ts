/*
 * Holds the texts that exist in Kannada, in the same nested sections as the English catalogue;
 * English shows for the others.
 */
import type { Translation } from './translator'

/**
 * A marker such as `{user}` in `renotedBy` has to keep its Latin name: `fill` looks for exactly
 * that, and would leave a translated marker standing in the sentence.
 */
export default {
  _lang_: 'ಕನ್ನಡ',
  notifications: 'ಅಧಿಸೂಚನೆಗಳು',
  username: 'ಬಳಕೆಹೆಸರು',
  fetchingAsApObject: 'ಒಕ್ಕೂಟದಿಂದ ಪಡೆಯಲಾಗುತ್ತಿದೆ...',
  renotedBy: '{user} ಪುನರಾವರ್ತಿಸಿದರು',
  noNotes: 'ಟಿಪ್ಪಣಿಗಳಿಲ್ಲ',
  instance: 'ನಿದರ್ಶನ',
  settings: 'ಸಿದ್ಧತೆಗಳು',
  timeline: 'ಸಮಯಸಾಲು',
  login: 'ಪ್ರವೇಶ',
  logout: 'ಆಚೆಗೆ',
  users: 'ಬಳಕೆದಾರ',
  favorites: 'ಮೆಚ್ಚಿನವುಗಳು',
  pin: 'ಪ್ರೊಫ಼ೈಲಿಗೆ ಅಂಟಿಸು',
  delete: 'ಅಳಿಸು',
  loadMore: 'ಇನ್ನಷ್ಟು ನೋಡು',
  showMore: 'ಇನ್ನಷ್ಟು ನೋಡು',
  youGotNewFollower: 'ಹಿಂಬಾಲಿಸಿದರು',
  receiveFollowRequest: 'ಹಿಂಬಾಲನೆ ವಿನಂತಿ ಬಂದಿದೆ',
  mentions: 'ಹೆಸರಿಸಿದ',
  directNotes: 'ನೇರ ಟಿಪ್ಪಣಿಗಳು',
  files: 'ಕಡತಗಳು',
  remove: 'ಅಳಿಸು',
  smtpUser: 'ಬಳಕೆಹೆಸರು',
  user: 'ಬಳಕೆದಾರ',
  file: 'ಕಡತಗಳು',
  _sfx: {
    notification: 'ಅಧಿಸೂಚನೆಗಳು',
  },
  _widgets: {
    notifications: 'ಅಧಿಸೂಚನೆಗಳು',
    timeline: 'ಸಮಯಸಾಲು',
  },
  _cw: {
    show: 'ಇನ್ನಷ್ಟು ನೋಡು',
  },
  _deck: {
    _columns: {
      notifications: 'ಅಧಿಸೂಚನೆಗಳು',
      tl: 'ಸಮಯಸಾಲು',
      mentions: 'ಹೆಸರಿಸಿದ',
    },
  },
} satisfies Translation
