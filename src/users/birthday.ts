/** How old somebody is today. The birthday is a calendar date, YYYY-MM-DD, the same wherever one reads it. */
export function ageOf(birthday: string, today = new Date()): number {
  const [year = 0, month = 0, day = 0] = birthday.split('-').map(Number)
  const thisMonth = today.getMonth() + 1
  const isStillToCome = thisMonth < month || (thisMonth === month && today.getDate() < day)
  return today.getFullYear() - year - (isStillToCome ? 1 : 0)
}
