/** Rejects when something takes too long. What was begun goes on: its late end must do no harm. */
export function inTime<T>(work: Promise<T>, milliseconds: number): Promise<T> {
  let timer: ReturnType<typeof setTimeout>
  const tooLate = new Promise<never>((_, reject) => timer = setTimeout(() => reject(new Error('It took too long')), milliseconds))
  return Promise.race([work, tooLate]).finally(() => clearTimeout(timer))
}
