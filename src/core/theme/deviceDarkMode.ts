const darkScheme = matchMedia('(prefers-color-scheme: dark)')

/** Whether the device asks for dark colours. */
export const isDeviceDarkMode = () => darkScheme.matches

export const onDeviceDarkModeChange = (handler: () => void) => darkScheme.addEventListener('change', handler)
