// An antenna's lists, as people write them.

export const textOfUsers = (users: readonly string[]): string => users.join('\n')

export const usersIn = (text: string): string[] => text.trim().split('\n').map(line => line.trim())

/** A line for each alternative, with blanks between the words that belong together. */
export const textOfKeywords = (groups: readonly (readonly string[])[]): string => groups.map(words => words.join(' ')).join('\n')

export const keywordsIn = (text: string): string[][] => usersIn(text).map(line => line.split(/\s/))
