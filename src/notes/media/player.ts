import Plyr from 'plyr'
import 'plyr/dist/plyr.css'
// eslint-disable-next-line antfu/no-import-node-modules-by-path -- the package doesn't export its icons
import icons from '/node_modules/plyr/dist/plyr.svg?url'

export function createPlayer(element: HTMLMediaElement, options: Plyr.Options): Plyr {
  return new Plyr(element, {
    // Both would come from a host outside.
    iconUrl: icons,
    blankVideo: 'data:video/mp4,',
    disableContextMenu: false,
    storage: { enabled: false },
    ...options,
  })
}
