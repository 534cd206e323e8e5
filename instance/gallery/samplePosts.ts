/**
 * Lists the posts that the gallery's addSamples puts into a new world, with names in place of ids.
 * People in by and likes are looked up by username, and pictures are handed to addPicture under
 * the post's owner. Each entry in likes becomes a like without a check for duplicates, so a name
 * belongs there once.
 */
interface SamplePost {
  by: string
  hoursAgo: number
  title: string
  description: string | null
  /**
   * At least one is needed, as addPost refuses a post without files.
   */
  pictures: string[]
  likes: string[]
}

export const samplePosts: SamplePost[] = [
  { by: 'suki', hoursAgo: 400, title: 'After the last train', description: 'Seen from the roof of the rehearsal room.', pictures: ['city'], likes: ['noor', 'mira', 'ida'] },
  { by: 'theo', hoursAgo: 310, title: 'Sunday, in two parts', description: null, pictures: ['bread', 'coffee'], likes: ['mira', 'kofi'] },
  { by: 'noor', hoursAgo: 260, title: 'One week of walking', description: 'From the river to the **far ridge**, and back by bus. #photography', pictures: ['dawn', 'forest', 'lighthouse'], likes: ['mira', 'theo', 'ida', 'kofi', 'suki'] },
  { by: 'mira', hoursAgo: 150, title: 'It has a new leaf', description: 'Day 212.', pictures: ['plant'], likes: ['theo'] },
  { by: 'ida', hoursAgo: 60, title: 'Studies in violet', description: 'For a wallpaper. Take it if you like it.', pictures: ['waves', 'night'], likes: ['noor', 'suki'] },
  { by: 'noor', hoursAgo: 10, title: 'Four balloons and a cactus', description: null, pictures: ['balloons', 'dunes'], likes: ['mira'] },
]
