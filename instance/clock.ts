let pretended: Date | null = null

export function now(): Date {
  return pretended ?? new Date()
}

/** Does something as if it were another time: that is how a new instance gets its past. */
export function at<T>(time: Date, action: () => T): T {
  const before = pretended
  pretended = time
  try {
    return action()
  }
  finally {
    pretended = before
  }
}
