export interface SpherePoint {
  x: number
  y: number
  /** 1 is next to whoever looks */
  z: number
}

const goldenAngle = Math.PI * (3 - Math.sqrt(5))

/** Points that lie evenly on a sphere of radius 1. */
export function spread(count: number): SpherePoint[] {
  return Array.from({ length: count }, (_, index) => {
    const y = count > 1 ? 1 - 2 * (index + 0.5) / count : 0
    const radius = Math.sqrt(1 - y * y)
    const angle = index * goldenAngle
    return { x: Math.sin(angle) * radius, y, z: Math.cos(angle) * radius }
  })
}

/** Turned sideways, then up, in radians. */
export function turned({ x, y, z }: SpherePoint, yaw: number, pitch: number): SpherePoint {
  const [sinYaw, cosYaw, sinPitch, cosPitch] = [Math.sin(yaw), Math.cos(yaw), Math.sin(pitch), Math.cos(pitch)]
  const [turnedX, depth] = [x * cosYaw + z * sinYaw, z * cosYaw - x * sinYaw]
  return { x: turnedX, y: y * cosPitch - depth * sinPitch, z: y * sinPitch + depth * cosPitch }
}

export interface PlacedPoint {
  x: number
  y: number
  scale: number
  isInFront: boolean
}

const depth = 0.5
const stretch = 0.8

/** Where a point shows in a box, with some perspective. */
export function placed({ x, y, z }: SpherePoint, width: number, height: number): PlacedPoint {
  const scale = 1 + depth * z / 2
  return { x: width / 2 * (1 + x * stretch * scale * 0.85), y: height / 2 * (1 + y * stretch * scale * 0.85), scale, isInFront: z >= 0 }
}
