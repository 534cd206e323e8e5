import { onScopeDispose } from 'vue'

type IsLate = () => boolean

/** A list can begin anew while answers are under way. Those that belong to an earlier run come too late. */
export interface Runs {
  begin: () => IsLate
  /** for a request within the present run */
  join: () => IsLate
}

export function useRuns(): Runs {
  let run = 0

  function join(): IsLate {
    const mine = run
    return () => mine !== run
  }

  function begin(): IsLate {
    run++
    return join()
  }

  onScopeDispose(begin)

  return { begin, join }
}
