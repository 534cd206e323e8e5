export type PasswordStrength = 'low' | 'medium' | 'high'

/** Long passwords are strong, and the more kinds of characters they mix, the sooner. */
export function passwordStrength(password: string): PasswordStrength | undefined {
  if (!password)
    return undefined
  let weight = 0.018
  if (/[a-z]/i.test(password) && /\d/.test(password))
    weight += 0.02
  if (/[a-z]/.test(password) && /[A-Z]/.test(password))
    weight += 0.015
  if (/[!"#$%&'()*+,\-./@_]/.test(password))
    weight += 0.02
  const score = weight * password.length
  if (score > 0.7)
    return 'high'
  return score > 0.3 ? 'medium' : 'low'
}
