import type { PageVarError } from '../variables/PageVarError'
import type { PageDocument, PageSettings } from '@/core/api/records/page'
import { $i } from '@/core/account/account'
import { instanceUrl } from '@/core/instance/address'
import { PageVarRuntime } from '../variables/PageVarRuntime'

/** The first variable that can't be computed, and the name that it looks for in vain, if that is why. Readers see none of the Page's variables until it's right. */
export function findFailingVariable(settings: PageSettings): { name: string, missing?: string } | undefined {
  const page = { ...settings, id: '', user: $i, attachedFiles: [] } as unknown as PageDocument
  const runtime = new PageVarRuntime(page, { randomSeed: 0.5, visitor: $i, url: instanceUrl, enableLumiScript: false })
  try {
    runtime.evaluateVars()
  }
  catch (error) {
    const { variable, missing } = (error as PageVarError).info as { variable: string, missing?: string }
    // Without its script, some may fail that readers never see fail.
    const isSure = missing !== undefined || !JSON.stringify(settings.variables).includes('"lumiScriptVar"')
    return isSure ? { name: variable, missing } : undefined
  }
}
