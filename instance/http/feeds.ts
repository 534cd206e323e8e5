/** Nothing is fetched: each address leads to the same made-up news, with its own host's name. */
export function feedAt(address: string) {
  const site = URL.canParse(address) ? new URL(address).host : address
  const titles = [
    'The ferry runs on time for a whole week',
    'Library lends out umbrellas, too',
    'A third heron has moved to the old harbour',
    'Bakers agree: bread needs time',
    'Night train to the coast returns in spring',
    'Town votes for longer benches',
  ]
  return { items: titles.map((title, index) => ({ title: `${title} (${site})`, link: `https://example.com/news/${index + 1}` })) }
}
