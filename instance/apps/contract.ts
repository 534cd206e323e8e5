/*
 * Finds out which parameters each endpoint takes by having the TypeScript compiler read the
 * contract's types. It looks up the exported `Endpoints`, goes through its properties, and turns
 * the type of each parameter into one plain word. The result is kept, so the compiler does this
 * work once.
 */
import type { EndpointDescription } from '@/core/api/endpoints/apps'
import { join } from 'node:path'

/**
 * The path starts from this module, so the sources have to be there at run time.
 */
const source = join(import.meta.dirname, '../../src/core/api/endpoints.ts')

let description: Promise<Map<string, EndpointDescription>> | undefined

/** The parameters of every endpoint, read from the contract when somebody first wants to know. */
export function describeEndpoints(): Promise<Map<string, EndpointDescription>> {
  // The promise is kept, not its result, so callers who come while the first reading runs share
  // it.
  return description ??= readContract()
}

async function readContract() {
  // Imported only here, so the compiler isn't loaded until somebody asks.
  const { default: ts } = await import('typescript')
  const program = ts.createProgram([source], { strict: true, lib: ['lib.es5.d.ts'], types: [], skipLibCheck: true, moduleResolution: ts.ModuleResolutionKind.Bundler, module: ts.ModuleKind.ESNext })
  const checker = program.getTypeChecker()
  const file = program.getSourceFile(source)!
  const contract = checker.getExportsOfModule(checker.getSymbolAtLocation(file)!).find(({ name }) => name === 'Endpoints')!

  type Type = ReturnType<typeof checker.getTypeOfSymbol>
  type Symbol = ReturnType<typeof checker.getPropertiesOfType>[number]

  function wordFor(type: Type): string {
    // Null and undefined are taken off first, so an optional string is still a `String`.
    const given = checker.getNonNullableType(type)
    // All members of a union must agree: `'a' | 'b'` gives `String`, while `string | number`
    // passes no test and ends as `Any`.
    const isAll = (flag: number) => (given.isUnion() ? given.types : [given]).every(({ flags }) => flags & flag)
    if (isAll(ts.TypeFlags.StringLike))
      return 'String'
    if (isAll(ts.TypeFlags.NumberLike))
      return 'Number'
    if (isAll(ts.TypeFlags.BooleanLike))
      return 'Boolean'
    // Arrays are objects too, so they must be asked about before `Object`.
    if (checker.isArrayLikeType(given))
      return 'Array'
    return isAll(ts.TypeFlags.Object) ? 'Object' : 'Any'
  }

  /** Of an endpoint that can be asked in several ways, all parameters. */
  function parametersOf(endpoint: Symbol) {
    const params = checker.getTypeOfSymbol(checker.getTypeOfSymbol(endpoint).getProperty('params')!)
    const types = new Map<string, string>()
    // Asked of the union itself, the compiler would name only the properties that all ways share.
    // Taken one by one, `{ appId, includeSecret } | { id }` gives all three. If two ways share a
    // name, the later one's word stands.
    for (const way of params.isUnion() ? params.types : [params]) {
      for (const property of checker.getPropertiesOfType(way))
        types.set(property.name, wordFor(checker.getTypeOfSymbol(property)))
    }
    return [...types].map(([name, type]) => ({ name, type }))
  }

  return new Map(checker.getPropertiesOfType(checker.getDeclaredTypeOfSymbol(contract))
    .map(endpoint => [endpoint.name, { params: parametersOf(endpoint) }]))
}
