/** Values that an account keeps on the server, by scope and key; every change reaches its other connections. */
export interface RegistryEndpoints {
  'i/registry/get-all': { params: { scope: string[] }, result: Record<string, unknown> }
  'i/registry/get': { params: { scope: string[], key: string }, result: unknown }
  'i/registry/set': { params: { scope: string[], key: string, value: unknown }, result: void }
  'i/registry/keys': { params: { scope: string[] }, result: string[] }
  'i/registry/remove': { params: { scope: string[], key: string }, result: void }
}
