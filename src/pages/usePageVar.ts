import type { WritableComputedRef } from 'vue'
import type { PageVarRuntime } from './variables/PageVarRuntime'
import { computed } from 'vue'

interface InputProps {
  block: { name?: string | null }
  hpml: PageVarRuntime
}

/** What an input block shows and changes. A variable of the author's may hide it behind a value of any kind. */
export function usePageVar<T extends string | number | boolean>(props: InputProps, empty: T): WritableComputedRef<T> {
  return computed({
    get() {
      const value = props.hpml.vars.get(props.block.name ?? '')
      return typeof value === typeof empty ? value as T : empty
    },
    set(value) {
      props.hpml.updatePageVar(props.block.name ?? '', value)
      props.hpml.eval()
    },
  })
}
