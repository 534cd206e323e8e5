/*
 * Works out the built-in variables of a Page from the Page itself, the visitor and the runtime's
 * options. One table fixes their names and types, and the function that fills them in has to
 * follow it.
 */
import type { PageVarOptions } from './PageVarRuntime'
import type { PageDocument } from '@/core/api/records/page'
import { clientVersion } from '@/core/client'
import { pagePath } from '../pagePath'

/** The variables that every Page has, with their types. */
export const pageEnvVarTypes = {
  LUMI: 'string',
  URL: 'string',
  VERSION: 'string',
  LOGIN: 'boolean',
  NAME: 'string',
  USERNAME: 'string',
  USERID: 'string',
  NOTES_COUNT: 'number',
  FOLLOWERS_COUNT: 'number',
  FOLLOWING_COUNT: 'number',
  IS_CAT: 'boolean',
  SEED: null,
  YMD: 'string',
  LUMISCRIPT_DISABLED: 'boolean',
  NULL: null,
} as const

/**
 * Taken from the table, so a variable added there fails type checking until `createEnvVars` gives
 * it a value.
 */
type EnvVarName = keyof typeof pageEnvVarTypes

/** What they tell of the reader, the moment and the client. */
export function createEnvVars(page: PageDocument, { url, visitor, randomSeed, enableLumiScript }: PageVarOptions): Map<string, unknown> {
  // Without a visitor, texts are empty, counts are 0 and flags are false, so the declared types
  // hold for guests too.
  const values: Record<EnvVarName, unknown> = {
    LUMI: 'kawaii',
    URL: `${url}${pagePath(page)}`,
    VERSION: clientVersion,
    LOGIN: visitor !== null,
    NAME: visitor ? visitor.name || visitor.username : '',
    USERNAME: visitor?.username ?? '',
    USERID: visitor?.id ?? '',
    NOTES_COUNT: visitor?.notesCount ?? 0,
    FOLLOWERS_COUNT: visitor?.followersCount ?? 0,
    FOLLOWING_COUNT: visitor?.followingCount ?? 0,
    IS_CAT: visitor?.isCat ?? false,
    SEED: randomSeed || '',
    YMD: localDay(),
    LUMISCRIPT_DISABLED: !enableLumiScript,
    NULL: null,
  }
  return new Map(Object.entries(values))
}

/** Today where the reader is, such as 2026/3/7. */
export function localDay(): string {
  // Months count from 0, hence the 1 added: March is 2 and becomes 3. Nothing is padded with
  // zeros.
  const today = new Date()
  return [today.getFullYear(), today.getMonth() + 1, today.getDate()].join('/')
}
