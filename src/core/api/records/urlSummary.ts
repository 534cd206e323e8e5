/** What a web page says about itself. It isn't part of the API: the client's own host answers for it at `/url`. */
export interface UrlSummary {
  /** null when the page couldn't be summed up */
  url: string | null
  title: string | null
  description: string | null
  thumbnail: string | null
  icon: string | null
  sitename: string | null
  /** a page that plays what the summed up one is about */
  player: { url: string | null, width: number | null, height: number | null } | null
}
