/*
 * Turns a list of described pictures into drive file records, complete but for an id, an owner and
 * a creation date. Measurements and blurhashes come from a JSON file under the same names, which
 * also holds faces under a "face-" prefix. The records are built once, when the module loads.
 */
import type { StoredFile } from './records'
import measures from './samplePictures.json' with { type: 'json' }

interface SamplePicture {
  description: string
  file: Omit<StoredFile, 'id' | 'userId' | 'createdAt'>
}

const descriptions: Record<string, string> = {
  balloons: 'Four hot-air balloons over green hills',
  bread: 'A round loaf with four cuts on a wooden board',
  city: 'Lit windows of a city under an evening sky',
  coffee: 'A cup of coffee with a heart of foam, seen from above',
  dawn: 'A low sun behind three violet mountain ridges, dark firs in front',
  dunes: 'Sand dunes with a small cactus under a blue sky',
  forest: 'Fir trees, paler the farther away they stand',
  lighthouse: 'A red and white lighthouse sends its light to the right',
  night: 'A thin moon and many stars over mountains',
  plant: 'A plant with broad leaves in a clay pot',
  sea: 'A small boat with white sails beside the evening sun',
  waves: 'Violet waves, darker towards the front',
}

/** The project's own pictures as files of a drive, by name. */
export const samplePictures: Record<string, SamplePicture> = Object.fromEntries(
  Object.entries(descriptions).map(([picture, description]) => {
    // The cast hides a missing key from the compiler: a description added above needs its entry in
    // the JSON, or this destructures undefined and the import throws.
    const { width, height, size, blurhash } = measures[picture as keyof typeof measures]
    const url = `/sample/${picture}.webp`
    return [picture, {
      description,
      file: {
        name: `${picture}.webp`,
        type: 'image/webp',
        size,
        md5: '',
        isSensitive: false,
        blurhash,
        properties: { width, height },
        url,
        thumbnailUrl: url,
        comment: null,
        folderId: null,
        content: null,
      },
    }]
  }),
)

/**
 * A face named "ada" is read from the entry "face-ada"; a name without an entry throws a
 * TypeError.
 */
export function blurhashOfFace(face: string): string {
  return measures[`face-${face}` as keyof typeof measures].blurhash
}
