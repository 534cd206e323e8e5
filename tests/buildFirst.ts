/** Browser tests talk to the built client: whoever starts them by hand shouldn't test yesterday's. */
export { buildForTrying as default } from '../scripts/build.mjs'
