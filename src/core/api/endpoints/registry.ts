import type { None } from './paging'

/** Values that an account keeps on the server, by scope and key; every change reaches its other connections. */
export interface RegistryEndpoints {
  'i/registry/get-all': { params: { scope: string[] }, result: Record<string, unknown> }
  'i/registry/get': { params: { scope: string[], key: string }, result: unknown }
  'i/registry/set': { params: { scope: string[], key: string, value: unknown }, result: void }
  'i/registry/keys': { params: { scope: string[] }, result: string[] }
  'i/registry/scopes': { params: None, result: string[][] }
  /** names what JSON calls each value: `string`, `array` … */
  'i/registry/keys-with-type': { params: { scope: string[] }, result: Record<string, string> }
  'i/registry/get-detail': { params: { scope: string[], key: string }, result: { value: unknown, updatedAt: string } }
  'i/registry/remove': { params: { scope: string[], key: string }, result: void }
}
