/** Browser tests talk to the built client: whoever starts them by hand shouldn't test yesterday's. */
export { buildClient as default } from '../scripts/build.mjs'
